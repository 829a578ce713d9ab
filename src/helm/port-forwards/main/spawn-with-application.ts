import type { RunningProgram, SpawnOptions } from "#storage/child-processes/contracts.ts";

type Spawn = (command: string, args?: readonly string[], options?: SpawnOptions) => RunningProgram;

/** Its input ends with the application, however that ends. */
const script = `
  exec 3<&0
  "$@" </dev/null &
  program=$!
  { read -r _ <&3; kill "$program"; } 2>/dev/null &
  watcher=$!
  trap 'kill "$program"' TERM
  wait "$program"
  status=$?
  kill "$watcher" 2>/dev/null
  exit "$status"
`;

/** Starts a program that does not outlive the application, not even when that is killed. */
export const getSpawnWithApplication =
  (spawn: Spawn, isWindows: boolean): Spawn =>
  (command, args = [], options = {}) =>
    isWindows
      ? spawn(command, args, options)
      : spawn("/bin/sh", ["-c", script, "run-with-application", command, ...args], options);
