/*
 * Keeps the screen position of the latest pointer event and answers main's request with it; before
 * the first such event, the answer is the window's own top left corner.
 */
import { pointerRequest } from "../connection/page-messages.ts";
import type { Peer } from "../connection/peer.ts";
import type { Services } from "../connection/services.ts";

/** Lets main know where the user last pointed. */
export const tellPointer = (services: Services<Peer>) => {
  let pointer = { x: screenX, y: screenY };

  for (const type of ["pointermove", "pointerdown"] as const) {
    addEventListener(
      type,
      (event) => {
        pointer = { x: event.screenX, y: event.screenY };
      },
      { capture: true },
    );
  }

  services.onRequest(pointerRequest, () => pointer);
};
