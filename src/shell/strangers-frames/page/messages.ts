/** The part of the window that the strangers have drawn something in, in its pixels. */
export type DrawnArea = {
  readonly top: number;
  readonly right: number;
  readonly bottom: number;
  readonly left: number;
};

/** The messages by which our script in a frame tells the window something by itself. */
export type FrameReport =
  | { readonly strangersFrame: "listening" }
  | { readonly strangersFrame: "script-failed" }
  | { readonly strangersFrame: "drawn"; readonly area: DrawnArea | undefined };

export const isFrameReport = (message: unknown): message is FrameReport =>
  typeof message === "object" && message !== null && "strangersFrame" in message;
