/** Main asks the page to show a `ShownMenu`; the page answers the picked key when the menu has closed. */
export const showMenuName = "show menu";

/** What the element of a menu has, and that of a dialog hasn't. */
export const menuAttribute = "data-menu";

/** Main tells the page a list of accelerators, and the page main which of them was pressed. */
export const setAcceleratorsName = "set accelerators";
export const pressedAcceleratorName = "pressed accelerator";

/** The page tells main of the `TextUnderPointer` whose menu the user wants. */
export const textMenuWantedName = "text menu wanted";

export type TextUnderPointer = { readonly isEditable: boolean; readonly isSelected: boolean };

/** A place in the page, in CSS pixels. */
export type Point = { readonly x: number; readonly y: number };

type ShownCommand = {
  readonly type: "command";
  /** What the page answers when the command was picked. */
  readonly key: number;
  readonly label: string;
  readonly isEnabled: boolean;
  readonly accelerator: string | undefined;
  readonly submenu: readonly ShownEntry[] | undefined;
};

export type ShownEntry = { readonly type: "separator" } | ShownCommand;

export type ShownMenu = {
  readonly entries: readonly ShownEntry[];
  /** Where the pointer last was, when left out. */
  readonly at: Point | undefined;
};
