import type { MenuRole } from "../../contracts.ts";
import type { DevTools } from "../browser/devtools.ts";

/** The keys on which the browser itself zooms the page. */
const zoomKeys = {
  zoomIn: { key: "+", code: "Equal", windowsVirtualKeyCode: 187 },
  zoomOut: { key: "-", code: "Minus", windowsVirtualKeyCode: 189 },
  resetZoom: { key: "0", code: "Digit0", windowsVirtualKeyCode: 48 },
} as const;

const editingRoles = ["undo", "redo", "cut", "copy", "paste", "selectAll"] as const;

const controlKey = 2;

export type EditingOrZoomRole = (typeof editingRoles)[number] | keyof typeof zoomKeys;

export const isEditingOrZoomRole = (role: MenuRole): role is EditingOrZoomRole =>
  role in zoomKeys || (editingRoles as readonly string[]).includes(role);

/** Does in a page what the key of this role would do. */
export const pressRole = async (page: DevTools, role: EditingOrZoomRole) => {
  const key =
    role in zoomKeys
      ? { ...zoomKeys[role as keyof typeof zoomKeys], modifiers: controlKey }
      : { key: "Unidentified", commands: [role] };

  await page.send("Input.dispatchKeyEvent", { type: "rawKeyDown", ...key });
  await page.send("Input.dispatchKeyEvent", { type: "keyUp", key: key.key });
};
