# Sourced by ./play and ./test: sees to it that what the build needs is there, or says plainly what is missing.
cd "$(dirname "$0")" || exit 1

missing=""
for package in $(cat packages); do
  command -v "$package" >/dev/null && continue  # a program that came another way
  dpkg -s "$package" 2>/dev/null | grep -q '^Status: .* installed' || missing="$missing $package"
done
if [ -n "$missing" ]; then
  if ! command -v apt-get >/dev/null; then
    echo "Varnel is built with packages of Debian 12, and this is another system. It needs what these bring:$missing" >&2
    exit 1
  fi
  sudo=""
  if [ "$(id -u)" != 0 ]; then
    if ! command -v sudo >/dev/null || ! sudo -v; then
      echo "Varnel needs some packages. Install them as root, and start again:" >&2
      echo "  apt-get install$missing" >&2
      exit 1
    fi
    sudo=sudo
  fi
  echo "Installing$missing"
  # shellcheck disable=SC2086
  $sudo apt-get update -qq && $sudo env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends $missing >/dev/null || exit 1
fi

# Builds these targets, or all, and says how far it is. Of the compiler's words only complaints are shown.
build() {
  [ -e build/build.ninja ] || echo "The first build takes a few minutes."
  cmake -G Ninja -B build -S . >build.log 2>&1 || { cat build.log; exit 1; }
  rm -f build.log
  { NINJA_STATUS="@%p " ninja -C build "$@" 2>&1 || echo "Varnel can't be built."; } | show_progress || exit 1
}

# One line that goes on in a terminal, a line at each tenth elsewhere.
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
        [ "$line" != "Varnel can't be built." ] || failed=1
        ;;
    esac
  done
  printf "$end"
  return $failed
}
