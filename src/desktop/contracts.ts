/** Where a window's page lies, in the desktop's coordinates. Its frame lies around that. */
export type Bounds = {
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
};

export type WindowState = "normal" | "maximized" | "minimized" | "fullscreen";

export type Display = {
  readonly id: number;
  /** Where pages may lie: the part of the display that panels, docks and a window's own frame leave free. */
  readonly workArea: Bounds;
  readonly isPrimary: boolean;
};

/** A role of a menu entry, by which the shell knows what to do when the user picks it. */
export type MenuRole =
  | "undo"
  | "redo"
  | "cut"
  | "copy"
  | "paste"
  | "selectAll"
  | "resetZoom"
  | "zoomIn"
  | "zoomOut"
  | "minimize"
  | "zoom"
  | "togglefullscreen"
  | "toggleDevTools"
  | "back"
  | "forward"
  | "front"
  | "close"
  | "quit";

export type MenuEntry =
  | { readonly type: "separator" }
  | {
      readonly type?: "normal" | "submenu";
      readonly label?: string;
      readonly role?: MenuRole;
      readonly enabled?: boolean;
      /** For example "CmdOrCtrl+Shift+P" or "Ctrl+Plus". */
      readonly accelerator?: string;
      readonly click?: () => void;
      readonly submenu?: MenuTemplate;
    };

export type MenuTemplate = readonly MenuEntry[];

/** An entry of the tray's menu. Its id tells that it is still the same one when the menu is replaced. */
export type TrayMenuEntry = { readonly id: string } & (
  | { readonly type: "separator" }
  | ({
      readonly label: string;
      readonly enabled: boolean;
      readonly toolTip?: string | undefined;
    } & (
      | { readonly type: "normal"; readonly click?: (() => void) | undefined }
      | { readonly type: "submenu"; readonly submenu: TrayMenu }
    ))
);

export type TrayMenu = readonly TrayMenuEntry[];

export type MessageBoxOptions = {
  readonly type?: "info" | "warning" | "error" | "question";
  readonly title?: string;
  readonly message: string;
  readonly detail?: string;
  /** One button per text; "OK" alone when left out. */
  readonly buttons?: readonly string[];
  readonly defaultButton?: number;
  /** What Escape answers. */
  readonly cancelButton?: number;
};

export type FileFilter = {
  readonly name: string;
  /** Without the dot; "*" lets every file through. */
  readonly extensions: readonly string[];
};

export type OpenDialogOptions = {
  readonly title?: string;
  readonly message?: string;
  readonly defaultPath?: string;
  readonly buttonLabel?: string;
  readonly filters?: readonly FileFilter[];
  /** Files are picked unless "openDirectory" is given. */
  readonly properties?: readonly (
    | "openFile"
    | "openDirectory"
    | "multiSelections"
    | "showHiddenFiles"
    | "createDirectory"
  )[];
};

export type OpenDialogAnswer = { readonly canceled: boolean; readonly paths: readonly string[] };

export type SaveDialogOptions = {
  readonly title?: string;
  readonly message?: string;
  readonly defaultPath?: string;
  readonly buttonLabel?: string;
  readonly filters?: readonly FileFilter[];
};

export type SaveDialogAnswer = { readonly canceled: boolean; readonly filePath: string };
