import { getInjectable } from "#core/container/injectable.ts";
import { implement } from "#core/shared-functions/contracts.ts";
import { readEvents } from "#core/utilities/events/read-events.ts";
import { noop } from "#core/utilities/values/defined.ts";
import { type RunningProgram, spawnInjectable } from "../contracts.ts";
import {
  controlProgramInjectable,
  type ProgramEvent,
  programEventsInjectable,
} from "../program-events.ts";

type ProgramOfWindow = { readonly program: RunningProgram; mayOutliveItsPage: boolean };

export const programsOfWindowsInjectable = getInjectable({
  id: "programs-of-windows",
  instantiate: () => new Map<string, ProgramOfWindow>(),
});

export const programEventsImplementation = implement(programEventsInjectable, (di) => {
  const spawn = di.inject(spawnInjectable);
  const programs = di.inject(programsOfWindowsInjectable);

  return async function* ({ programId, command, args, options, signal }) {
    const run = (tell: (event: ProgramEvent) => void) => {
      const program = spawn(command, args, options);
      const entry = { program, mayOutliveItsPage: false };
      programs.set(programId, entry);

      program.on("spawn", () => tell(["spawn"]));
      program.on("error", (error) => tell(["error", error]));
      program.on("exit", (code, endSignal) => tell(["exit", code, endSignal]));
      program.on("close", (code, endSignal) => tell(["close", code, endSignal]));
      program.stdout?.on("data", (chunk) => tell(["stdout", chunk]));
      program.stderr?.on("data", (chunk) => tell(["stderr", chunk]));
      // The window hears how the program ended.
      program.stdin?.on("error", noop);

      return () => {
        programs.delete(programId);

        if (!entry.mayOutliveItsPage) {
          program.kill();
        }
      };
    };

    for await (const event of readEvents(run, signal)) {
      yield event;

      if (event[0] === "close") {
        return;
      }
    }
  };
});

export const controlProgramImplementation = implement(controlProgramInjectable, (di) => {
  const programs = di.inject(programsOfWindowsInjectable);

  return async (programId, ...command) => {
    const entry = programs.get(programId);

    switch (command[0]) {
      case "write":
        entry?.program.stdin?.write(command[1]);
        break;
      case "end":
        entry?.program.stdin?.end(command[1]);
        break;
      case "kill":
        entry?.program.kill(command[1]);
        break;
      case "unref":
        if (entry) {
          entry.mayOutliveItsPage = true;
          entry.program.unref();
        }
    }
  };
});
