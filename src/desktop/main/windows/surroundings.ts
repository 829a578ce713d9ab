import { type PageState, pageStateMessage } from "../../connection/page-messages.ts";
import type { Services } from "../../connection/services.ts";
import { createEvents, type Events } from "../../events.ts";

/** What pages see of the system around them. Before the first page, it is light. */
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

    if (isDark !== before) {
      emit("isDark", isDark);
    }
  });

  return { isDark: () => isDark, on };
};
