import type { MessageBoxOptions } from "../contracts.ts";

/** Main asks the page for a dialog by these names … */
export const showMessageBoxName = "show message box";
export const closeMessageBoxName = "close message box";
export const showOpenDialogName = "show open dialog";
export const showSaveDialogName = "show save dialog";

/** … in which the page asks main for what is on the disk. */
export const listFolderName = "list folder";
export const createFolderName = "create folder";

/** The element that each dialog and menu of the desktop shell is in. */
export const modalElementName = "desktop-modal";

/** The id is what `closeMessageBoxName` takes the box away by. */
export type MessageBoxRequest = { readonly id: string; readonly options: MessageBoxOptions };

/** A path as the user may type it: also with "~", or relative to the folder he is in. */
export type PathRequest = {
  readonly path: string;
  /** The home folder when left out. */
  readonly from: string | undefined;
  /** Whether the path may name a file that does not exist yet. */
  readonly isNew: boolean;
};

export type FolderEntry = {
  readonly name: string;
  readonly isFolder: boolean;
  /** Unknown where main may see no more than the names. */
  readonly size: number | undefined;
  readonly changedAt: Date | undefined;
};

export type Folder = {
  readonly path: string;
  /** Folders first, each part by name. */
  readonly entries: readonly FolderEntry[];
  /** Set when the path named a file: the rest then tells of the folder around it. */
  readonly file: string | undefined;
};

/** Paths of main also work with slashes where the platform writes others. */
export const joinPath = (folder: string, name: string) => `${folder.replace(/\/$/, "")}/${name}`;
