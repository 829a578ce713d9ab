import type { Release } from "../../events.ts";
import { onUnhandled } from "./unhandled.ts";

const innermostTarget = (event: Event) => {
  const [target] = event.composedPath();

  return target instanceof Element ? target : undefined;
};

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
