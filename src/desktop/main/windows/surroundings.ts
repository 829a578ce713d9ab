import { type PageState, pageStateMessage } from "../../connection/page-messages.ts";
import type { Services } from "../../connection/services.ts";
import { createEvents, type Events } from "../../events.ts";

/** What pages see of the system around them. Before the first page, it is light and online. */
export type Surroundings = {
  readonly isDark: () => boolean;
  readonly isOnline: () => boolean;
  readonly on: Events<SurroundingsEvents>["on"];
};

type SurroundingsEvents = { readonly isDark: boolean; readonly isOnline: boolean };

export const watchSurroundings = <Sender>(services: Services<Sender>): Surroundings => {
  const { on, emit } = createEvents<SurroundingsEvents>();
  let current: SurroundingsEvents = { isDark: false, isOnline: true };

  services.onMessage(pageStateMessage, (message) => {
    const before = current;
    const { isDark, isOnline } = message as PageState;
    current = { isDark, isOnline };

    if (before.isDark !== isDark) {
      emit("isDark", isDark);
    }

    if (before.isOnline !== isOnline) {
      emit("isOnline", isOnline);
    }
  });

  return { isDark: () => current.isDark, isOnline: () => current.isOnline, on };
};
