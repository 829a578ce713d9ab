import type { Services } from "../../connection/services.ts";
import { type TextUnderPointer, textMenuWantedName } from "../../menus/shown-menu.ts";
import type { MenuTarget } from "./menu-target.ts";
import { popUpMenu } from "./pop-up-menu.ts";

/** Shows what can be done with a text that the user clicks with the right button. */
export const serveTextMenu = <Window extends MenuTarget>(services: Services<Window>): void => {
  services.onMessage(textMenuWantedName, (text, window) => {
    const { isEditable, isSelected } = text as TextUnderPointer;

    void popUpMenu(window, [
      { role: "cut", enabled: isEditable && isSelected },
      { role: "copy", enabled: isSelected },
      { role: "paste", enabled: isEditable },
      { type: "separator" },
      { role: "selectAll" },
    ]);
  });
};
