/** The channels between a terminal in a window and its shell in main. */
export const TerminalChannels = {
  /** What the user types. */
  STDIN: "stdin",
  /** What the shell writes. */
  STDOUT: "stdout",
  /** The shell ran already, and now writes to this terminal. */
  CONNECTED: "connected",
  RESIZE: "resize",
  /** Keeps the connection open. */
  PING: "ping",
  /** How many characters the terminal has drawn. Who writes faster is held back. */
  DRAWN: "drawn",
} as const;

export type TerminalMessage =
  | { readonly type: typeof TerminalChannels.STDIN; readonly data: string }
  | { readonly type: typeof TerminalChannels.STDOUT; readonly data: string }
  | { readonly type: typeof TerminalChannels.CONNECTED }
  | {
      readonly type: typeof TerminalChannels.RESIZE;
      readonly data: { readonly width: number; readonly height: number };
    }
  | { readonly type: typeof TerminalChannels.PING }
  | { readonly type: typeof TerminalChannels.DRAWN; readonly data: number };
