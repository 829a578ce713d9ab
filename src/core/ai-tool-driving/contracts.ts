import type { IComputedValue } from "mobx";
import { getServiceInjectionToken } from "#core/container/injection-token.ts";
import { getComputedChannel, getRequestChannel } from "#core/messaging/contracts.ts";

// AI tools that see and drive windows as the user does, as long as he lets them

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

/**
 * The mark of an element by which the user himself decides, as he approves or allows something. A click by an AI tool
 * does nothing there: `<Button {...forUserAlone} $onClick={approve} />`
 */
export const forUserAlone = { "data-for-user-alone": true } as const;
