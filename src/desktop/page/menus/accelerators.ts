import type { Peer } from "../../connection/peer.ts";
import type { Services } from "../../connection/services.ts";
import type { Release } from "../../events.ts";
import { isPressed } from "../../menus/accelerator.ts";
import { pressedAcceleratorName, setAcceleratorsName } from "../../menus/shown-menu.ts";
import { isModalOpen } from "../dialogs/modal.ts";
import { onUnhandled } from "./unhandled.ts";

/** On a French keyboard, "-" stands on a digit, by which the browser would go to another tab. */
const doesBrowserZoomOut = ({ key, code }: KeyboardEvent) =>
  key === "-" && ["Minus", "NumpadSubtract"].includes(code);

/** Tells main which accelerators of the application menu are pressed. */
export const serveAccelerators = (services: Services<Peer>): readonly Release[] => {
  let accelerators: readonly string[] = [];
  let main: Peer | undefined;

  return [
    services.onMessage(setAcceleratorsName, (message, sender) => {
      accelerators = message as readonly string[];
      main = sender;
    }),
    onUnhandled("keydown", (event) => {
      const pressed = accelerators.find((accelerator) => isPressed(accelerator, event));

      if (pressed && !isModalOpen() && !doesBrowserZoomOut(event)) {
        event.preventDefault();
        main?.send(pressedAcceleratorName, pressed);
      }
    }),
  ];
};
