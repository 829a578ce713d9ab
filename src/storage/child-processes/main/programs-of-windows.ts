/*
 * Runs programs in main on behalf of windows and streams their events back. The generator starts a
 * program, keeps it in a shared map under the id that the window chose, and yields what happens
 * until the program closes. Control commands arrive in separate calls and find the program through
 * that map, so they work only while its entry is there. Reading is tied to the window's pace, and
 * a program that is still running when its events are no longer read is ended, unless it was
 * released.
 */
import type { ChildProcess } from "node:child_process";
import { make } from "#core/container/injectable.ts";
import { implement } from "#core/shared-functions/contracts.ts";
import { readEvents } from "#core/utilities/events/read-events.ts";
import { noop } from "#core/utilities/values/defined.ts";
import { type RunningProgram, spawnInjectable } from "../contracts.ts";
import {
  controlProgramInjectable,
  type ProgramEvent,
  programEventsInjectable,
} from "../program-events.ts";
import { endProgramTree } from "./end-program-tree.ts";

type ProgramOfWindow = {
  readonly program: RunningProgram &
    Pick<ChildProcess, "pid" | "exitCode" | "signalCode" | "stdout" | "stderr">;
  /**
   * Set by "unref" and read when the events are no longer followed. It belongs to the entry
   * because the two happen in different calls.
   */
  mayOutliveItsPage: boolean;
};

const outputs = ["stdout", "stderr"] as const;

export const programsOfWindowsInjectable = make(
  "programs-of-windows",
  () => new Map<string, ProgramOfWindow>(),
);

export const programEventsImplementation = implement(programEventsInjectable, (di) => {
  const spawn = di.inject(spawnInjectable);
  const programs = di.inject(programsOfWindowsInjectable);

  return async function* ({ programId, command, args, options, signal }) {
    // Starts the program and attaches the listeners in one go, before any event can be emitted.
    // What it returns undoes this.
    const run = (tell: (event: ProgramEvent) => void) => {
      const program = spawn(command, args, options) as ProgramOfWindow["program"];
      const entry = { program, mayOutliveItsPage: false };
      programs.set(programId, entry);

      program.on("spawn", () => tell(["spawn"]));
      program.on("error", (error) => tell(["error", error]));
      program.on("exit", (code, endSignal) => tell(["exit", code, endSignal]));
      program.on("close", (code, endSignal) => tell(["close", code, endSignal]));

      for (const name of outputs) {
        program[name]?.on("data", (chunk) => {
          // Until the window has read it. It may be slow, and main would have to keep all that comes.
          program[name]?.pause();
          tell([name, chunk]);
        });
      }

      // The window hears how the program ended.
      program.stdin?.on("error", noop);

      return () => {
        // From here on, control commands for this id find nothing and do nothing.
        programs.delete(programId);

        for (const name of outputs) {
          // Lets the remaining output flow away unread. A paused output would fill its pipe and
          // block a program that may live on.
          program[name]?.removeAllListeners("data").resume();
        }

        // A program ended by a signal keeps the exit code null, so both have to be looked at.
        const isRunning = program.exitCode === null && program.signalCode === null;

        if (isRunning && !entry.mayOutliveItsPage) {
          endProgramTree(program.pid);
        }
      };
    };

    for await (const event of readEvents(run, signal)) {
      yield event;

      // Comes after the exit and the end of both outputs, so nothing can follow it.
      if (event[0] === "close") {
        return;
      }

      // This is reached only when the reader asks for the next event, so it has taken the chunk.
      // Only the output that the chunk came from goes on, as each was paused by itself.
      if (event[0] === "stdout" || event[0] === "stderr") {
        programs.get(programId)?.program[event[0]]?.resume();
      }
    }
  };
});

export const controlProgramImplementation = implement(controlProgramInjectable, (di) => {
  const programs = di.inject(programsOfWindowsInjectable);

  return async (programId, ...command) => {
    // May be missing, if the program has closed or its events are no longer read. The commands are
    // then dropped without an error.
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
      case "end-tree":
        endProgramTree(entry?.program.pid);
        break;
      case "unref":
        if (entry) {
          // Without this mark the program would still be ended with its page, since unref by
          // itself only keeps it from holding main open.
          entry.mayOutliveItsPage = true;
          entry.program.unref();
        }
    }
  };
});
