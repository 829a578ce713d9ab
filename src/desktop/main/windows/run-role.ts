import type { MenuRole, WindowState } from "../../contracts.ts";
import type { DevTools } from "../browser/devtools.ts";
import type { createWindowLayout } from "./window-layout.ts";

const controlKey = 2;

/** The keys on which the browser itself acts. */
const browserKeys = {
  zoomIn: { key: "+", virtualKey: 187, modifiers: controlKey },
  zoomOut: { key: "-", virtualKey: 189, modifiers: controlKey },
  resetZoom: { key: "0", virtualKey: 48, modifiers: controlKey },
  toggleDevTools: { key: "F12", virtualKey: 123, modifiers: 0 },
} as const;

const editingRoles = ["undo", "redo", "cut", "copy", "paste", "selectAll"] as const;

type RoleOfKey = (typeof editingRoles)[number] | keyof typeof browserKeys;

const isRoleOfKey = (role: MenuRole): role is RoleOfKey =>
  role in browserKeys || (editingRoles as readonly string[]).includes(role);

/** Does in a page what the key of this role would do. */
const pressRole = async (page: DevTools, role: RoleOfKey) => {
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

/** Does in a window what the user picks from a menu. */
export const runRole = async (
  role: MenuRole,
  window: {
    readonly page: DevTools;
    readonly layout: ReturnType<typeof createWindowLayout>;
    readonly focus: () => Promise<void>;
    readonly close: () => Promise<void>;
    readonly quit: () => void;
  },
): Promise<unknown> => {
  const { page, layout, focus, close, quit } = window;
  const toggle = (state: WindowState) =>
    layout.current().state === state ? layout.leave(state) : layout.setState(state);

  if (isRoleOfKey(role)) {
    return pressRole(page, role);
  }

  switch (role) {
    case "minimize":
      return layout.setState("minimized");
    case "zoom":
      return toggle("maximized");
    case "togglefullscreen":
      return toggle("fullscreen");
    case "back":
    case "forward":
      return page.send("Runtime.evaluate", { expression: `history.${role}()` });
    case "front":
      return focus();
    case "close":
      return close();
    case "quit":
      return quit();
  }
};
