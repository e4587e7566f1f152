#pragma once

// Seats the players who have joined around the board and puts their tokens where the set-up of the match
// says: in a new match, a saved one, and one that goes on at the server. Seats that nobody has taken yet are
// shown as looked for.
void SeatPlayers();
