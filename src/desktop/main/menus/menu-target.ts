import type { Peer } from "../../connection/peer.ts";
import type { MenuEntry, MenuRole, MenuTemplate } from "../../contracts.ts";

/** The window that a menu belongs to. */
export type MenuTarget = {
  readonly page: Peer;
  readonly runRole: (role: MenuRole) => void;
};

/** An entry that can be picked. */
export type MenuCommand = Exclude<MenuEntry, { readonly type: "separator" }>;

export const isCommand = (entry: MenuTemplate[number]): entry is MenuCommand =>
  entry.type !== "separator";

/** Does what the user picked. */
export const runCommand = ({ click, role }: MenuCommand, target: MenuTarget) => {
  if (click) {
    click();
  } else if (role) {
    target.runRole(role);
  }
};
