import { getSharedFunction, getSharedStream } from "#core/shared-functions/contracts.ts";
import type { EndSignal, SpawnOptions } from "./contracts.ts";

// What a window needs of a program that main runs for it.

export type ProgramEvent =
  | readonly ["spawn"]
  | readonly ["error", Error]
  | readonly ["stdout" | "stderr", Uint8Array]
  | readonly ["exit" | "close", code: number | null, signal: string | null];

type ProgramRequest = {
  /** A new one for every program. */
  readonly programId: string;
  readonly command: string;
  readonly args: readonly string[];
  readonly options: SpawnOptions;
  /** Aborts when the page goes. */
  readonly signal: AbortSignal;
};

/** Runs a program, and ends it when the reading ends. */
export const programEventsInjectable =
  getSharedStream<(request: ProgramRequest) => AsyncIterable<ProgramEvent>>("program-events");

export type ProgramCommand =
  | readonly ["write", data: string | Uint8Array]
  | readonly ["end", data: string | Uint8Array | undefined]
  | readonly ["kill", signal: EndSignal | undefined]
  /** Ends the program with all that it has started. */
  | readonly ["end-tree"]
  | readonly ["unref"];

export const controlProgramInjectable =
  getSharedFunction<(programId: string, ...command: ProgramCommand) => Promise<void>>(
    "control-program",
  );
