import type { IComputedValue } from "mobx";
import { getServiceInjectionToken } from "#core/container/injection-token.ts";
import { getComputedChannel, getRequestChannel } from "#core/messaging/contracts.ts";

// AI tools that see and drive windows as the user does, as long as he lets them

/** The switch that allows it, by the name that the user finds it under. */
export const drivingSwitchLabel = "Let AI tools see and drive Ostrel";

/** What the user reads beside it. */
export const whatDrivingMeans =
  "An AI tool in an Ask AI conversation, or using the Ostrel MCP server, can see and drive Ostrel: take screenshots, read the screen, and click and type. What it sees goes to the AI provider behind the tool, with whatever Ostrel shows, names, logs and secrets included.";

/** The preference that holds for MCP clients, and for conversations until the user sets their own switch. */
export const aiToolDrivingEnabledByDefaultInjectionToken = getServiceInjectionToken<
  IComputedValue<boolean>
>("ai-tool-driving-enabled-by-default");

export const setAiToolDrivingEnabledByDefaultInjectionToken = getServiceInjectionToken<
  (value: boolean, origin: string) => Promise<void>
>("set-ai-tool-driving-enabled-by-default");

/** The preference for what shows the user each step of a tool. */
export const aiToolDrivingGuidesShownInjectionToken = getServiceInjectionToken<
  IComputedValue<boolean>
>("ai-tool-driving-guides-shown");

export const setAiToolDrivingGuidesShownInjectionToken = getServiceInjectionToken<
  (value: boolean) => Promise<void>
>("set-ai-tool-driving-guides-shown");

export type DrivableWindowRef =
  | { readonly kind: "application" }
  | { readonly kind: "sub-window"; readonly kindId: string; readonly id: string };

/** Does a command of the DevTools protocol in a window. */
export const driveWindowChannel = getRequestChannel<
  { readonly window: DrivableWindowRef; readonly method: string; readonly params?: object },
  unknown
>("ai-tool-driving-drive-window");

export const openDrivableWindowsChannel = getRequestChannel<
  void,
  readonly { readonly ref: DrivableWindowRef; readonly title: string }[]
>("ai-tool-driving-open-windows");

export const focusedDrivableWindowChannel = getRequestChannel<void, DrivableWindowRef | undefined>(
  "ai-tool-driving-focused-window",
);

/** Brings a window to the front. */
export const focusDrivableWindowChannel = getRequestChannel<DrivableWindowRef>(
  "ai-tool-driving-focus-window",
);

/** Whether any tool may drive now. Main refuses every command while none may. */
export const aiToolDrivingOfferedAnywhereChannel = getComputedChannel<boolean>(
  "ai-tool-driving-offered-anywhere",
);

/** By the id of a terminal session: the switch of its conversation, or nothing when it has none. */
export const aiToolDrivingOfConversationChannel = getComputedChannel<
  { readonly enabled: boolean } | undefined,
  string
>("ai-tool-driving-of-conversation");

export const setAiToolDrivingOfConversationChannel = getRequestChannel<{
  readonly sessionId: string;
  readonly enabled: boolean;
}>("set-ai-tool-driving-of-conversation");

/** Whether tools may be offered to drive windows at all. While they may not, nothing drives. */
export const aiToolDrivingAllowanceInjectionToken = getServiceInjectionToken<
  IComputedValue<{ readonly allowed: boolean }>
>("ai-tool-driving-allowance");

/** The keys and clicks of the user, in whatever window. */
export const userInputInjectionToken = getServiceInjectionToken<{
  readonly notice: () => void;
  /** Resolves once he pauses. What a tool brings to the front before that would get the rest of his line. */
  readonly untilPause: (signal?: AbortSignal) => Promise<void>;
}>("user-input");

/**
 * What the page tells itself before it copies a text. Who prevents it keeps the clipboard as it is: the user may have a
 * password there, or be about to paste it into a terminal.
 */
export const copyingEventName = "copying-text";

/**
 * The mark of a dialog or section in which the user himself decides, as he approves, allows or signs in, or writes what
 * is run later. No click, key, drag or focus of an AI tool gets there: `<Div {...forUserAlone}>`. Modals and blocks of
 * preferences have it by `isForUserAlone`.
 */
export const forUserAlone = { "data-for-user-alone": true } as const;
