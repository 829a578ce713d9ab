/*
 * Matches key presses that nothing else handled against the current accelerators and sends each
 * match to every open stream. The list arrives by message, each one replacing the last, and is
 * empty until the first. All three registrations are returned as releases for the caller.
 */
import type { Peer } from "../../connection/peer.ts";
import type { Release, Services } from "../../connection/services.ts";
import { isPressed } from "../../menus/accelerator.ts";
import { pressedAcceleratorsName, setAcceleratorsName } from "../../menus/shown-menu.ts";
import { isModalOpen } from "../dialogs/modal.ts";
import { onUnhandled } from "./unhandled.ts";

/** Tells main which accelerators of the application menu are pressed. */
export const serveAccelerators = (services: Services<Peer>): readonly Release[] => {
  const readers = new Set<ReadableStreamDefaultController<string>>();
  let accelerators: readonly string[] = [];

  return [
    services.onMessage(setAcceleratorsName, (message) => {
      accelerators = message as readonly string[];
    }),
    services.onStream(pressedAcceleratorsName, (_request, _sender, signal) => {
      const start = (reader: ReadableStreamDefaultController<string>) => {
        readers.add(reader);
        signal.addEventListener("abort", () => {
          // Taken out before closing, because enqueueing into a closed stream throws.
          readers.delete(reader);
          reader.close();
        });
      };

      return new ReadableStream({ start });
    }),
    onUnhandled("keydown", (event) => {
      const pressed = accelerators.find((accelerator) => isPressed(accelerator, event));

      // With a modal open, the key keeps its usual effect and nothing is sent.
      if (pressed && !isModalOpen()) {
        event.preventDefault();

        for (const reader of readers) {
          reader.enqueue(pressed);
        }
      }
    }),
  ];
};
