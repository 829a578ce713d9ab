/*
 * Shows a small, passive copy of a terminal that runs in the application window. There, an
 * observable reads the screen from the session's emulator, but only starts to once somebody
 * observes it, and a computed channel offers it by session id. The component follows that channel,
 * draws each screen into a copy and scales this to the room it has.
 */
import { throttle } from "es-toolkit";
import { computed, observable, onBecomeObserved, onBecomeUnobserved, runInAction } from "mobx";
import { observer } from "mobx-react";
import { type ComponentProps, useEffect, useRef, useState } from "react";
import {
  followComputedChannelInjectionToken,
  getComputedChannelObserverInjectable,
} from "#core/computed-channels/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { applicationWindowOnly } from "#core/container/window-only.ts";
import { getComputedChannel } from "#core/messaging/contracts.ts";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { useResizeObserver } from "#core/utilities/page/use-resize-observer.ts";
import type { Disposer } from "#core/utilities/values/types.ts";
import {
  createScreenCopyInjectionToken,
  type ScreenCopy,
  type TerminalScreen,
} from "#terminal/emulator/contracts.ts";
import { Div } from "#ui/elements/elements.ts";
import { TerminalMirror } from "../contracts.ts";
import { terminalSessionsInjectable } from "./terminal-sessions.ts";

const pauseBetweenScreens = 100;
const fontSize = 12;

/** What the application window shows of a session. */
const terminalScreenChannel = getComputedChannel<TerminalScreen | undefined, string>(
  "terminal-screen",
);

export const terminalScreenInjectable = getInjectable({
  id: "terminal-screen",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, sessionId: string) => {
    // Screens are replaced as a whole and not changed in place, so MobX needn't look inside them.
    const screen = observable.box<TerminalScreen | undefined>(undefined, { deep: false });
    let stop: Disposer | undefined;

    // Without a session or emulator the value stays undefined, and the mirror draws nothing.
    onBecomeObserved(screen, async () => {
      const emulator = (await di.inject(terminalSessionsInjectable).find(sessionId))?.emulator;

      if (emulator) {
        // Reads at once and then at most every 100 ms. The last change of a burst is read too, so
        // the mirror doesn't stay behind.
        const read = throttle(
          () => runInAction(() => screen.set(emulator.getScreen(0))),
          pauseBetweenScreens,
        );
        read();
        stop = emulator.onScreenChange(read);
      }
    });
    onBecomeUnobserved(screen, () => stop?.());

    // Whoever observes this observes the box as well, which sets off the reading above.
    return computed(() => screen.get());
  },
});

export const provideTerminalScreensInjectable = getComputedChannelObserverInjectable(
  terminalScreenChannel,
  (di, sessionId) => di.inject(terminalScreenInjectable, sessionId),
  { tags: [applicationWindowOnly] },
);

const Mirror = observer(({ sessionId, $className }: ComponentProps<typeof TerminalMirror>) => {
  const createScreenCopy = useInject(createScreenCopyInjectionToken);
  const screen = useInject(followComputedChannelInjectionToken)({
    channel: terminalScreenChannel,
    pendingValue: undefined,
  })(sessionId).get();
  const container = useRef<HTMLDivElement>(null);
  const [copy, setCopy] = useState<ScreenCopy>();

  useEffect(() => {
    const creating = createScreenCopy(container.current as HTMLDivElement, { fontSize });
    void creating.then(setCopy);

    // Goes through the promise, so a copy that is only ready after the component has gone is
    // disposed of as well.
    return () => void creating.then(({ dispose }) => dispose());
  }, [createScreenCopy]);

  const fit = () => {
    const outer = container.current;

    if (outer && copy) {
      const { offsetWidth, offsetHeight } = copy.element;
      // The smaller ratio lets the whole copy fit: 800 × 400 in 400 × 300 gives 0.5 and 0.75, so
      // 0.5 and a size of 400 × 200. Scaling doesn't change offsetWidth and offsetHeight, so this
      // can be repeated.
      const scale = Math.min(outer.clientWidth / offsetWidth, outer.clientHeight / offsetHeight);
      copy.element.style.scale = String(scale);
    }
  };

  // Runs after each render, and fits after showing, as a new screen may have another size.
  useEffect(() => {
    if (copy && screen) {
      copy.show(screen);
      fit();
    }
  });
  useResizeObserver(container, fit);

  return <Div $className={$className} className="TerminalMirror" ref={container} />;
});

export const terminalMirrorInjectable = getInjectable({
  id: "terminal-mirror",
  injectionToken: TerminalMirror,
  instantiate: () => Mirror,
});

export const terminalMirrorStylesheet = asStylesheet({
  id: "terminal/general-terminals/mirror",
  css: `
.TerminalMirror { overflow: hidden }

.TerminalScreenCopy {
  width: max-content;
  pointer-events: none;
  transform-origin: top left;
}
`,
});
