# Sourced by ./play and ./test: makes sure that what the build needs is installed, or says plainly what is missing.
case $PWD in
  *[]['$#;"<>*?|']*)
    echo "Varnel can't be built where a folder's name has one of [ ] \$ # ; \" < > * ? | in it. Please rename it: $PWD" >&2
    exit 1
    ;;
esac

missing=""
for package in $(cat packages); do
  command -v "$package" >/dev/null && continue  # installed some other way
  # libboost1.81-dev does as well as libboost-dev, and apt-get would refuse to install both.
  dpkg -l "$package" "${package%-dev}[0-9]*-dev" 2>/dev/null | grep -q '^.i ' || missing="$missing $package"
done
if [ -n "$missing" ]; then
  if ! command -v apt-get >/dev/null; then
    echo "Varnel is built with Debian's packages, and this is a different system. It needs what these provide:$missing" >&2
    exit 1
  fi
  sudo=""
  if [ "$(id -u)" != 0 ]; then
    if ! command -v sudo >/dev/null || ! sudo -v; then
      echo "Varnel needs some packages. Install them as root, then try again:" >&2
      echo "  apt-get install$missing" >&2
      exit 1
    fi
    sudo=sudo
  fi
  echo "Installing$missing"
  # shellcheck disable=SC2086
  $sudo apt-get update -qq && $sudo env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends $missing >/dev/null || exit 1
fi

# Builds these targets, or all, and shows the progress. Of what CMake and the compiler say, only complaints are shown.
build() {
  if ! mkdir -p build 2>/dev/null || [ ! -w build ]; then
    echo "Varnel is built in $PWD/build, where you may not write. Make that folder yours, or copy Varnel to one that is." >&2
    exit 1
  fi
  exec 9>build/lock
  flock -n 9 || { echo "Varnel is being built here already: waiting for that."; flock 9; }
  [ -e build/build.ninja ] || echo "The first build takes a few minutes."
  # CMake refuses a folder that was moved or copied since.
  grep -qsxF "CMAKE_HOME_DIRECTORY:INTERNAL=$PWD" build/CMakeCache.txt || rm -f build/CMakeCache.txt
  cmake -G Ninja -B build -S . >build/cmake.log || { cat build/cmake.log; exit 1; }
  { NINJA_STATUS="@%p " ninja -C build "$@" 2>&1 || echo "Varnel failed to build."; } | show_progress || exit 1
  exec 9>&-
}

# One line that keeps changing in a terminal, a line every 10% elsewhere.
show_progress() {
  failed=0 shown=0 end=""
  while IFS= read -r line; do
    case $line in
      "@"*)
        percent=${line%%%*}
        percent=${percent##*[@ ]}
        if [ -t 1 ]; then
          printf '\rBuilding Varnel: %s%%' "$percent"
          end="\n"
        elif [ "$percent" -ge $((shown + 10)) ]; then
          shown=$((percent / 10 * 10))
          echo "Building Varnel: $shown%"
        fi
        ;;
      "ninja: Entering"* | "ninja: no work"* | "ninja: build stopped"*) ;;
      *)
        printf "$end%s\n" "$line"
        end=""
        [ "$line" != "Varnel failed to build." ] || failed=1
        ;;
    esac
  done
  printf "$end"
  return $failed
}
