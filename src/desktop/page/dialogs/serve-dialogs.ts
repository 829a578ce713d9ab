/*
 * Connects requests for dialogs with the functions that draw them, and each request is answered
 * once its dialog has closed. Message boxes can also be closed from outside: a request brings an
 * id, under which a controller is kept, and a later message with this id aborts it. The open and
 * save dialogs get the peer passed on, as they need it to reach the folders.
 */
import type { Peer } from "../../connection/peer.ts";
import type { Services } from "../../connection/services.ts";
import type { OpenDialogOptions, SaveDialogOptions } from "../../contracts.ts";
import {
  closeMessageBoxName,
  type MessageBoxRequest,
  showMessageBoxName,
  showOpenDialogName,
  showSaveDialogName,
} from "../../dialogs/requests.ts";
import type { Release } from "../../events.ts";
import { drawMessageBox } from "./message-box.ts";
import { drawOpenDialog } from "./open-dialog.ts";
import { drawSaveDialog } from "./save-dialog.ts";

/** Draws the dialogs that main asks for. */
export const serveDialogs = (services: Services<Peer>): readonly Release[] => {
  // Holds the boxes that are open now. A message for an id that is no longer here is ignored, as
  // the user may have answered just before it came.
  const messageBoxes = new Map<string, AbortController>();

  return [
    services.onRequest(showMessageBoxName, async (request) => {
      const { id, options } = request as MessageBoxRequest;
      const closing = new AbortController();
      // Registered before the box is drawn, so that it can be closed from its first moment.
      messageBoxes.set(id, closing);

      try {
        // The `await` matters: without it, `finally` would run at once and drop the controller
        // while the box is still open.
        return await drawMessageBox(options, closing.signal);
      } finally {
        messageBoxes.delete(id);
      }
    }),
    services.onMessage(closeMessageBoxName, (id) => messageBoxes.get(id as string)?.abort()),
    services.onRequest(showOpenDialogName, (options, main) =>
      drawOpenDialog(main, options as OpenDialogOptions),
    ),
    services.onRequest(showSaveDialogName, (options, main) =>
      drawSaveDialog(main, options as SaveDialogOptions),
    ),
  ];
};
