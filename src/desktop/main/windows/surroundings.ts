/*
 * Keeps the last colour scheme that a page reported and tells listeners when it changes. Reports
 * come in as page state messages from whichever page sends them, so all senders share one value.
 */
import { type PageState, pageStateMessage } from "../../connection/page-messages.ts";
import type { Services } from "../../connection/services.ts";
import { createEvents, type Events } from "../../events.ts";

/** The surroundings that pages see of the system. Before the first page, they are light. */
export type Surroundings = {
  readonly isDark: () => boolean;
  readonly on: Events<{ readonly isDark: boolean }>["on"];
};

export const watchSurroundings = <Sender>(services: Services<Sender>): Surroundings => {
  const { on, emit } = createEvents<{ readonly isDark: boolean }>();
  let isDark = false;

  services.onMessage(pageStateMessage, (message) => {
    const before = isDark;
    ({ isDark } = message as PageState);

    // Pages may report the same value repeatedly; listeners hear of it just when it differs.
    if (isDark !== before) {
      emit("isDark", isDark);
    }
  });

  return { isDark: () => isDark, on };
};
