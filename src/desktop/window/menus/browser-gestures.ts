import type { Release } from "../../connection/services.ts";
import { onUnhandled } from "./unhandled.ts";

const innermostTarget = (event: Event) => {
  const [target] = event.composedPath();

  return target instanceof Element ? target : undefined;
};

/** Leaves the browser's context menu, which is all about pages and links, to text alone. */
export const keepContextMenuToText = (): Release =>
  onUnhandled("contextmenu", (event) => {
    const target = innermostTarget(event);
    const selection = getSelection();
    const isSelected =
      target && selection?.type === "Range" && selection.containsNode(target, true);

    if (!isSelected && !target?.matches(":read-write, input[readonly], textarea")) {
      event.preventDefault();
    }
  });

/** Lets nothing be dropped where nobody takes it: the browser would leave the application to show it. */
export const refuseStrayDrops = (): Release => {
  const refuse = (event: DragEvent) => {
    const takes = event.dataTransfer?.types.includes("Files") ? "[type=file]" : ":read-write";

    if (event.dataTransfer && !innermostTarget(event)?.matches(takes)) {
      event.preventDefault();
      event.dataTransfer.dropEffect = "none";
    }
  };
  const releases = [onUnhandled("dragover", refuse), onUnhandled("drop", refuse)];

  return () => {
    for (const release of releases) {
      release();
    }
  };
};
