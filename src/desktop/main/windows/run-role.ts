import type { MenuRole } from "../../contracts.ts";
import type { DevTools } from "../browser/devtools.ts";

/** The keys on which the browser itself zooms the page. */
const zoomKeys = {
  zoomIn: { key: "+", virtualKey: 187 },
  zoomOut: { key: "-", virtualKey: 189 },
  resetZoom: { key: "0", virtualKey: 48 },
} as const;

const editingRoles = ["undo", "redo", "cut", "copy", "paste", "selectAll"] as const;

const controlKey = 2;

export type EditingOrZoomRole = (typeof editingRoles)[number] | keyof typeof zoomKeys;

export const isEditingOrZoomRole = (role: MenuRole): role is EditingOrZoomRole =>
  role in zoomKeys || (editingRoles as readonly string[]).includes(role);

/** Does in a page what the key of this role would do. */
export const pressRole = async (page: DevTools, role: EditingOrZoomRole) => {
  if (!(role in zoomKeys)) {
    await page.send("Input.dispatchKeyEvent", { type: "rawKeyDown", commands: [role] });
    await page.send("Input.dispatchKeyEvent", { type: "keyUp" });
    return;
  }

  const { key, virtualKey } = zoomKeys[role as keyof typeof zoomKeys];
  const event = {
    key,
    modifiers: controlKey,
    windowsVirtualKeyCode: virtualKey,
    nativeVirtualKeyCode: virtualKey,
  };
  await page.send("Input.dispatchKeyEvent", { type: "rawKeyDown", ...event });
  await page.send("Input.dispatchKeyEvent", { type: "keyUp", ...event });
};
