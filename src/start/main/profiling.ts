/*
 * Records a CPU profile of the main process from the run of `profilingInjectable` until the
 * process exits, and writes it into the folder for temporary files. The injectable only decides
 * whether to record and under which path; `profileUntilExit` holds the inspector session and
 * `save` writes. Stopping and saving happen inside the `exit` listener, where Node.js waits for
 * nothing asynchronous, so each step there has to be synchronous.
 */
import { writeFileSync } from "node:fs";
import { Session } from "node:inspector";
import { join } from "node:path";
import { afterApplicationIsLoadedInjectionToken } from "#core/application/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import {
  environmentVariableInjectionToken2,
  tempDirectoryPathInjectable,
} from "#core/platform/contracts.ts";

/** With `OSTREL_PROFILE=some-name`, main writes down what its processor time went into until it ended. */
export const profilingInjectable = getInjectable({
  id: "profiling",
  injectionToken: afterApplicationIsLoadedInjectionToken,
  causesSideEffects: true,
  instantiate: (di) => {
    const name = di.inject(environmentVariableInjectionToken2, "OSTREL_PROFILE").get();
    const folder = di.inject(tempDirectoryPathInjectable);

    // Without a name, unset or empty, `run` does nothing. The path still lacks time and extension,
    // which are added at the exit.
    return { run: () => name && profileUntilExit(join(folder, `ostrel-main-profile-${name}`)) };
  },
});

const profileUntilExit = (path: string) => {
  console.log("[Profiling] Starting CPU profiling for main process");
  const session = new Session();
  session.connect();
  session.post("Profiler.enable");
  session.post("Profiler.start");
  const start = Date.now();
  console.log("[Profiling] CPU profiler started");

  // However the process ends. The profiler answers before `post` returns, so there is time enough.
  process.once("exit", () => {
    console.log(`[Profiling] Stopping CPU profiling (duration: ${Date.now() - start}ms)`);
    session.post("Profiler.stop", (error, answer) => {
      if (error) {
        console.error("[Profiling] Error stopping profiler:", error);
      } else {
        // Colons can't stand in file names on Windows: `03:04:05.678Z` becomes `03-04-05-678Z`.
        // The time also keeps runs under the same name apart.
        const time = new Date().toISOString().replaceAll(/[:.]/g, "-");
        save(`${path}-${time}.cpuprofile`, answer.profile);
      }
    });
  });
};

/**
 * A failed write is only logged, so the exit goes on.
 */
const save = (file: string, profile: object) => {
  try {
    writeFileSync(file, JSON.stringify(profile));
    console.log(`[Profiling] Profile saved to: ${file}`);
    console.log("[Profiling] You can load this profile in Chrome DevTools (Performance tab)");
  } catch (error) {
    console.error("[Profiling] Error saving profile:", error);
  }
};
