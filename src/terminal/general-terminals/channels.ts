import { getMessageChannel, getMessageChannelToMain } from "#core/messaging/contracts.ts";
import type { EnvironmentVariables } from "#core/platform/contracts.ts";
import type { TerminalMessage } from "#terminal/frames/contracts.ts";

/** The data that it takes to start the shell of a session. */
export type ShellStart = {
  readonly cwd?: string | undefined;
  readonly shell: string;
  /** For the first start, and for those after it. */
  readonly startupArgs: readonly string[];
  readonly resumeArgs: readonly string[];
  readonly env?: EnvironmentVariables | undefined;
  readonly endsAll?: boolean | undefined;
};

/** The tab id is that of the session. */
export type MessageToMain = { readonly tabId: string } & (
  | ({ readonly type: "open"; readonly cols: number; readonly rows: number } & ShellStart)
  | { readonly type: "forward"; readonly message: TerminalMessage }
  /** The session is over for good. */
  | { readonly type: "close" }
  /** What is written from now on is kept for whatever page opens the session next. So is the screen. */
  | { readonly type: "leave"; readonly screen?: string | undefined }
  | { readonly type: "user-input" }
  /** Has whatever runs in the shell draw its screen anew. */
  | { readonly type: "repaint" }
);

export type MessageToWindows = { readonly tabId: string } & (
  | { readonly type: "terminal-message"; readonly message: TerminalMessage }
  /** Another page has opened the session: the one that has it leaves it to that. */
  | { readonly type: "taken" }
  | { readonly type: "exit"; readonly exitCode: number }
  | { readonly type: "user-input" }
);

export const terminalInGeneralToMainChannel = getMessageChannelToMain<MessageToMain>(
  "terminal-in-general-to-main",
);

export const terminalInGeneralToRendererChannel = getMessageChannel<MessageToWindows>(
  "terminal-in-general-to-renderer",
);
