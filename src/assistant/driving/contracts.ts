import type { IComputedValue } from "mobx";
import type { DrivableWindowRef } from "#core/ai-tool-driving/contracts.ts";
import type { AskAiConversation, AskAiFunctionCall } from "#core/ask-ai-functions/contracts.ts";
import { getServiceInjectionToken } from "#core/container/injection-token.ts";

// AI tools drive the windows one after the other, and the user sees who does

export type DrivingTurns = {
  /** Acts for a driver, once it is his turn. Rejects at once when the user stops him. */
  readonly run: <Result>(
    call: AskAiFunctionCall,
    action: (signal: AbortSignal) => Promise<Result>,
  ) => Promise<Result>;
  /** The user takes over: whoever drives or waits is refused until he is allowed again. */
  readonly stop: () => void;
  /** A driver says that he is done. */
  readonly conclude: (call: AskAiFunctionCall, message?: string) => void;
  /** A driver has gone. */
  readonly leave: (caller: Pick<AskAiFunctionCall, "conversation" | "mcpClient">) => void;
  /** Ends a turn in which nothing happens, unless somebody waits for its end anyway. */
  readonly endWhileIdle: () => void;
  readonly isActing: () => boolean;
  readonly allowAgain: (conversation: AskAiConversation) => void;
  readonly allowAllAgain: () => void;
  readonly current: IComputedValue<DrivingTurn | undefined>;
  /** How many others wait for their turn. */
  readonly waiting: IComputedValue<number>;
};

export type DrivingTurn = Pick<AskAiFunctionCall, "conversation" | "mcpClient"> & {
  readonly begunAt: number;
  readonly key: string;
};

/** The turns in which tools drive. Only the application window has them. */
export const drivingTurnsInjectionToken = getServiceInjectionToken<DrivingTurns>("driving-turns");

/** Whether a conversation may drive, or who has none. */
export const drivingIsOnInjectionToken =
  getServiceInjectionToken<
    (conversation: AskAiConversation | undefined) => IComputedValue<boolean>
  >("ai-tool-driving-is-on");

export type Point = { readonly x: number; readonly y: number };
export type Rectangle = Point & { readonly width: number; readonly height: number };
export type InWindow = { readonly window: DrivableWindowRef };
