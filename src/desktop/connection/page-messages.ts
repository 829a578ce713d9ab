/** The message with which a page tells main how its window stands, at its start and after every change. */
export const pageStateMessage = "desktop/page-state";

export type PageState = {
  readonly title: string;
  readonly isFocused: boolean;
  /** Changes whenever the window was moved or sized. Main asks the browser for the true bounds. */
  readonly placement: string;
  readonly isDark: boolean;
};

/** The request with which main asks a page where the mouse pointer is. */
export const pointerRequest = "desktop/pointer";

/** The request with which a page asks for the path of a file that the user dropped or chose. */
export const pathOfFileRequest = "desktop/path-of-file";
