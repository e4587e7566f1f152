#pragma once

// In the browser; without a connection a toast says so.
void ShowPrivacyPolicy();
