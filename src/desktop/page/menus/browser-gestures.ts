import type { Release } from "../../events.ts";
import { isInModal } from "../dialogs/modal.ts";
import { keepToText } from "./context-menu.ts";
import { onUnhandled } from "./unhandled.ts";

const innermostTarget = (event: Event) => {
  const [target] = event.composedPath();

  return target instanceof Element ? target : undefined;
};

/** Our own dialogs and menus, whose inside is hidden from here, see to theirs themselves. */
export const keepContextMenuToText = (): Release =>
  onUnhandled("contextmenu", (event) => {
    if (!isInModal(event)) {
      keepToText(event);
    }
  });

/** Lets nothing be dropped where nobody takes it: the browser would leave the application to show it. */
export const refuseStrayDrops = (): readonly Release[] => {
  const refuse = (event: DragEvent) => {
    const takes = event.dataTransfer?.types.includes("Files") ? "[type=file]" : ":read-write";

    if (event.dataTransfer && !innermostTarget(event)?.matches(takes)) {
      event.preventDefault();
      event.dataTransfer.dropEffect = "none";
    }
  };

  return [onUnhandled("dragover", refuse), onUnhandled("drop", refuse)];
};
