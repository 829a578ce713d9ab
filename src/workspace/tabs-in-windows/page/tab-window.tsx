/*
 * Draws the window that shows one main view tab, and gets it going. Once the window is mounted,
 * beginTabWindow looks up its entry: a tab is recorded in the history and, if needed, its typed
 * texts are fetched from the application window; without a tab, the place is navigated to instead.
 * TabWindow shows a spinner until there is a tab and the wait for its texts is over, and then
 * renders the tab's component next to a hidden title that names the window.
 */
import { runInAction } from "mobx";
import { observer } from "mobx-react";
import { useEffect, useRef } from "react";
import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { make } from "#core/container/injectable.ts";
import { retitleSubWindowInjectionToken } from "#shell/sub-windows/contracts.ts";
import {
  getSubWindowHistoryNavigationInjectableBunch,
  getSubWindowKindInjectableBunch,
} from "#shell/sub-windows/kinds/declaring/contracts.ts";
import {
  applicationWindowId,
  requestFromWindowInjectionToken,
  subWindowRefInjectionToken,
} from "#shell/window-messaging/contracts.ts";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import { Div } from "#ui/elements/elements.ts";
import { ContributionErrorBoundary } from "#ui/elements/error-boundaries/contribution-error-boundary.tsx";
import {
  mainViewTabHostKind,
  selectedTabIdReactiveInjectionToken,
} from "#workspace/main-view/contracts.ts";
import {
  navigationTargetInjectionToken,
  performNavigationInjectionToken,
} from "#workspace/navigation/contracts.ts";
import {
  presentationOfTabInjectionToken,
  TabProvider,
  type TabToLookUp,
} from "#workspace/tabs/contracts.ts";
import { tabWindowKind } from "../contracts.ts";
import { shownTabInjectable } from "./show-tab.ts";
import { tabWindowsInjectable } from "./shown-tabs.ts";
import { keepTypedTexts, takeTypedTextsChannel } from "./typed-texts.ts";

export const fetchTypedTextsInjectable = make("fetch-typed-texts", (di) => async () => {
  const { id } = di.inject(subWindowRefInjectionToken);
  const windows = await di.inject(tabWindowsInjectable).promise();

  try {
    // The texts are kept before awaitsTexts ends, so that they are there by the time the tab's
    // component is first rendered.
    keepTypedTexts(
      await di.inject(requestFromWindowInjectionToken)(
        applicationWindowId,
        takeTypedTextsChannel,
        di.inject(selectedTabIdReactiveInjectionToken).get() ?? "",
      ),
    );
  } finally {
    // Runs after a failed request too, or the window would stay at its spinner. The order of the
    // spreads matters: earlierTabs is [] only if the entry brings none, and awaitsTexts: false
    // overrides the true of the entry.
    runInAction(() => windows.set(id, { earlierTabs: [], ...windows.get(id), awaitsTexts: false }));
  }
});

/** Begins with the tab that this window was opened for, or goes to the place, which it then shows. */
export const beginTabWindowInjectable = make("begin-tab-window", (di) =>
  di.inject(withOrphanPromiseForInjectionToken)("begin-tab-window")(async () => {
    const { id } = di.inject(subWindowRefInjectionToken);
    const windows = await di.inject(tabWindowsInjectable).promise();
    const { place, shownTab, awaitsTexts } = windows.get(id) ?? {};

    if (shownTab) {
      // The user can come back to it from where he goes next.
      di.inject(shownTabInjectable).recordShownTab(shownTab);

      if (awaitsTexts) {
        await di.inject(fetchTypedTextsInjectable)();
      }

      return;
    }

    // Reached only by a window without a tab yet. With no place, or no target for its kind, there
    // is nothing to go to and the function ends.
    const [target] = place ? di.injectMany(navigationTargetInjectionToken.for(place.kind)) : [];

    if (place && target) {
      await di.inject(performNavigationInjectionToken)({ ...place, target });
    }
  }),
);

/** The window is named after its tab, whose title is drawn by its kind. */
const TitleOfWindow = observer(({ tab }: { readonly tab: TabToLookUp }) => {
  const Title = useInject(presentationOfTabInjectionToken.for(mainViewTabHostKind))(tab).get()
    ?.Title;
  const retitle = useInject(retitleSubWindowInjectionToken);
  const element = useRef<HTMLDivElement>(null);

  useEffect(() => {
    const tell = () => {
      // The title is a component, so its text is read from what it has rendered. Empty text is not
      // passed on, and the window keeps the name it has.
      const title = element.current?.textContent;

      if (title) {
        void retitle(title);
      }
    };
    const observer = new MutationObserver(tell);
    // The observer reports only later changes, so the title that is already there is told once by
    // hand.
    tell();

    if (element.current) {
      observer.observe(element.current, { characterData: true, childList: true, subtree: true });
    }

    return () => observer.disconnect();
  }, [retitle]);

  return (
    <div ref={element} hidden>
      {Title && (
        <ContributionErrorBoundary
          surface="tab-title"
          id={tab.kind}
          Contribution={Title}
          contributionProps={{ tabId: tab.tabId }}
        />
      )}
    </div>
  );
});

const TabWindow = observer(() => {
  const { shownTab, awaitsTexts } = useInject(shownTabInjectable);
  const tab = shownTab.get();
  const tabId = useInject(selectedTabIdReactiveInjectionToken).get();
  const presentationOf = useInject(presentationOfTabInjectionToken.for(mainViewTabHostKind));
  const begin = useInject(beginTabWindowInjectable);
  const Component = tab && presentationOf(tab).get()?.Component;

  useEffect(begin, [begin]);

  // Two ids are at work: the provider gets the host's own id, the component the name that its kind
  // opened the tab by. The key makes React build everything inside anew when the host's id
  // changes.
  return tab && tabId !== undefined && !awaitsTexts.get() ? (
    <TabProvider key={tabId} tabHostKind={mainViewTabHostKind} tabId={tabId}>
      <TitleOfWindow tab={tab} />
      {Component && <Component tabId={tab.tabId} />}
    </TabProvider>
  ) : (
    <Div $flex={{ verticalAlign: "center", horizontalAlign: "center" }} $height="full">
      <Spinner $size="xl" />
    </Div>
  );
});

export const tabWindow = getSubWindowKindInjectableBunch({
  kind: tabWindowKind,
  Component: TabWindow,
  configuration: {
    title: "Ostrel",
    defaultWidth: 1100,
    defaultHeight: 700,
    minWidth: 400,
    minHeight: 300,
  },
  // The windows that are open are also there after a restart.
  reopening: false,
});

export const tabWindowArrows = getSubWindowHistoryNavigationInjectableBunch({
  kind: tabWindowKind,
});
