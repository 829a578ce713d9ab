/*
 * Gives a page an object that behaves like a child process, while the real one runs in main. A
 * random id links the two directions: events come in through one long call and are emitted again
 * here, and each write, kill or other command goes out as a call of its own. The object is
 * returned at once, before main has answered.
 */
import { getRandomIdInjectionToken } from "#core/basics/contracts.ts";
import { implement } from "#core/shared-functions/contracts.ts";
import { onAbort } from "#core/utilities/events/abort.ts";
import { createTypedEventEmitter } from "#core/utilities/events/event-emitter.ts";
import { noop } from "#core/utilities/values/defined.ts";
import { type RunningProgram, spawnInjectable } from "../contracts.ts";
import {
  controlProgramInjectable,
  type ProgramCommand,
  programEventsInjectable,
} from "../program-events.ts";

type End = readonly [code: number | null, signal: string | null];

const createEmitter = <Events extends Record<string, readonly unknown[]>>() => {
  const { emit, on, removeListener } = createTypedEventEmitter<Events>();

  return { emit, on, off: removeListener };
};

const createOutput = () =>
  createEmitter<{ data: readonly [Uint8Array]; end: []; close: []; error: readonly [Error] }>();

/** Stands in the page for a program that main runs. */
export const spawnImplementation = implement(spawnInjectable, (di) => {
  const getRandomId = di.inject(getRandomIdInjectionToken);
  const programEvents = di.inject(programEventsInjectable);
  const controlProgram = di.inject(controlProgramInjectable);

  return (command, args = [], { signal, ...options } = {}): RunningProgram => {
    const programId = getRandomId();
    const program = createEmitter<{ spawn: []; error: readonly [Error]; exit: End; close: End }>();
    const outputs = { stdout: createOutput(), stderr: createOutput() };

    // Answers true without waiting for main, so that doesn't tell whether the command arrived. A
    // failure comes later, as an "error" event of the program.
    const control = (...programCommand: ProgramCommand) => {
      controlProgram(programId, ...programCommand).catch((error) => program.emit("error", error));

      return true;
    };

    const follow = async () => {
      // Nothing in the page aborts this one. The caller's signal isn't used here, since an abort
      // should end the program while its last events are still followed.
      const untilPageGoes = new AbortController().signal;
      const events = programEvents({ programId, command, args, options, signal: untilPageGoes });

      for await (const event of events) {
        // Chunks belong to the output's own emitter, and the program itself has no such events.
        if (event[0] === "stdout" || event[0] === "stderr") {
          outputs[event[0]].emit("data", event[1]);
          continue;
        }

        // Main sends no separate end for the outputs, so it is derived from "close". They end
        // before the program closes, so a listener for "close" can count on having all the output.
        if (event[0] === "close") {
          for (const { emit } of Object.values(outputs)) {
            emit("end");
            emit("close");
          }
        }

        const [name, ...details] = event;
        program.emit(name, ...(details as never));
      }
    };

    // Emits a failure instead of leaving a rejection unhandled. It comes after this function has
    // returned, so listeners that are added right after the call hear it.
    const following = follow().catch((error) => program.emit("error", error));

    if (signal) {
      // Listens for an abort from now on, and stops once the events have ended. As failures are
      // caught above, this happens after those too.
      void following.then(onAbort(signal, () => control("end-tree")));
    }

    return {
      ...outputs,
      on: program.on,
      off: program.off,
      stdin: {
        write: (data) => control("write", data),
        end: (data) => control("end", data),
        on: noop,
      },
      kill: (killSignal) => control("kill", killSignal),
      unref: () => control("unref"),
    };
  };
});
