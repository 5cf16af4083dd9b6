#!/bin/bash
# Runs all tests, or another command, in another release of Debian, as on a new machine:
#
#   setup/elsewhere.sh trixie                        Debian 13
#   setup/elsewhere.sh sid                           today's R and packages
#   setup/elsewhere.sh sid npx vitest run backend    some of the tests, once all have run there
#
# It takes what is committed, and works for the superuser only. The other system stays in /var/tmp/elsewhere, with some
# 6 GB, and is brought up to date the next time. Where this machine can't have it, this ends with 75.
set -euo pipefail
cd "$(dirname "$0")/.."
suite=${1:?Which release? trixie, forky or sid}
shift
root=/var/tmp/elsewhere/$suite

unavailable() {
  echo "Nothing was tried in Debian's $suite: $1."
  exit 75
}

# The mounts end with this script, so nothing of this machine can be removed through them.
if [ -z "${OWN_MOUNTS:-}" ]; then
  unshare --mount true 2>/dev/null || unavailable 'only the superuser can mount its folders'
  OWN_MOUNTS=1 exec unshare --mount --propagation private "$0" "$suite" "$@"
fi

install_system() {
  command -v debootstrap >/dev/null || apt-get install --yes debootstrap || return
  local mirror
  mirror=$(apt-get indextargets --format '$(REPO_URI)' 'Created-By: Packages' | head -n 1)
  local install=(debootstrap --variant=minbase --include=ca-certificates "$suite" "$root" "$mirror")
  # What was loaded before a lost connection is there the second time.
  "${install[@]}" || "${install[@]}" || return
  # What this machine needs to reach its packages, the other one needs too.
  cp --dereference /etc/hosts /etc/resolv.conf "$root/etc/"
  cp --dereference /etc/ssl/certs/ca-certificates.crt "$root/etc/ssl/certs/"
  cp /etc/apt/apt.conf.d/99* "$root/etc/apt/apt.conf.d/" 2>/dev/null
  cp ~/.npmrc ~/.Rprofile "$root/root/" 2>/dev/null
  true
}

# A person's plain environment.
enter() {
  chroot "$root" env --ignore-environment HOME=/root USER=root LANG=C.UTF-8 TERM=dumb PATH=/usr/sbin:/usr/bin:/sbin:/bin \
    DEBIAN_FRONTEND=noninteractive NODE_EXTRA_CA_CERTS=/etc/ssl/certs/ca-certificates.crt "$@"
}

log=$root.log
mkdir -p "$root"
if [ ! -e "$root/installed" ]; then
  echo "Installing Debian's $suite."
  install_system >"$log" 2>&1 || unavailable "it can't be installed, as $log tells"
  touch "$root/installed"
fi
mount -t proc proc "$root/proc"
mount --rbind /sys "$root/sys"
mount --rbind /dev "$root/dev"
# The browser needs more than a container has.
mount -t tmpfs -o size=2g,mode=1777 tmpfs "$root/dev/shm"

bring_up_to_date() {
  enter apt-get update && enter apt-get dist-upgrade --yes &&
    enter apt-get install --yes --no-install-recommends nodejs npm git
}
echo "Bringing Debian's $suite up to date."
bring_up_to_date >"$log" 2>&1 || [ -e "$root/usr/bin/npm" ] || unavailable "its packages can't be had, as $log tells"

# Its own node_modules and library stay.
mkdir -p "$root/srv/project"
git bundle create --quiet "$root/srv/project.bundle" HEAD
enter bash -ec 'cd /srv/project; git init --quiet; git fetch --quiet ../project.bundle HEAD; git reset --quiet --hard FETCH_HEAD'
[ $# -gt 0 ] || set -- npm test
enter bash -c 'cd /srv/project && "$@"' - "$@"
