import { getMessageChannel, getMessageChannelToMain } from "#core/messaging/contracts.ts";
import type { EnvironmentVariables } from "#core/platform/contracts.ts";
import type { TerminalMessage } from "#terminal/frames/contracts.ts";

/** What it takes to start the shell of a session. */
export type ShellStart = {
  readonly cwd?: string | undefined;
  readonly shell: string;
  /** For the first start, and for those after it. */
  readonly startupArgs: readonly string[];
  readonly resumeArgs: readonly string[];
  readonly env?: EnvironmentVariables | undefined;
};

/** The tab id is that of the session. */
export type MessageToMain = { readonly tabId: string } & (
  | ({ readonly type: "open"; readonly cols: number; readonly rows: number } & ShellStart)
  | { readonly type: "forward"; readonly message: TerminalMessage }
  /** The session is over for good. */
  | { readonly type: "close" }
  /** The page goes, and may come back: what is written until then is kept for it. */
  | { readonly type: "leave" }
  | { readonly type: "user-input" }
  /** Has whatever runs in the shell draw its screen anew. */
  | { readonly type: "repaint" }
);

export type MessageToWindows = { readonly tabId: string } & (
  | { readonly type: "terminal-message"; readonly message: TerminalMessage }
  | { readonly type: "exit"; readonly exitCode: number }
  | { readonly type: "user-input" }
);

export const terminalInGeneralToMainChannel = getMessageChannelToMain<MessageToMain>(
  "terminal-in-general-to-main",
);

export const terminalInGeneralToRendererChannel = getMessageChannel<MessageToWindows>(
  "terminal-in-general-to-renderer",
);
