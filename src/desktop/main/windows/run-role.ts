import type { MenuRole } from "../../contracts.ts";
import type { DevTools } from "../browser/devtools.ts";

const controlKey = 2;

/** The keys on which the browser itself acts. */
const browserKeys = {
  zoomIn: { key: "+", virtualKey: 187, modifiers: controlKey },
  zoomOut: { key: "-", virtualKey: 189, modifiers: controlKey },
  resetZoom: { key: "0", virtualKey: 48, modifiers: controlKey },
  toggleDevTools: { key: "F12", virtualKey: 123, modifiers: 0 },
} as const;

const editingRoles = ["undo", "redo", "cut", "copy", "paste", "selectAll"] as const;

export type RoleOfKey = (typeof editingRoles)[number] | keyof typeof browserKeys;

export const isRoleOfKey = (role: MenuRole): role is RoleOfKey =>
  role in browserKeys || (editingRoles as readonly string[]).includes(role);

/** Does in a page what the key of this role would do. */
export const pressRole = async (page: DevTools, role: RoleOfKey) => {
  if (!(role in browserKeys)) {
    await page.send("Input.dispatchKeyEvent", { type: "rawKeyDown", commands: [role] });
    await page.send("Input.dispatchKeyEvent", { type: "keyUp" });
    return;
  }

  const { key, virtualKey, modifiers } = browserKeys[role as keyof typeof browserKeys];
  const event = {
    key,
    modifiers,
    windowsVirtualKeyCode: virtualKey,
    nativeVirtualKeyCode: virtualKey,
  };
  await page.send("Input.dispatchKeyEvent", { type: "rawKeyDown", ...event });
  await page.send("Input.dispatchKeyEvent", { type: "keyUp", ...event });
};
