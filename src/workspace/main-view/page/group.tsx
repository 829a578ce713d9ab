import { observer } from "mobx-react";
import { Suspense, useLayoutEffect, useRef } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import { Tabs } from "#ui/components/tabs/tabs.tsx";
import { ContributedItems } from "#ui/elements/error-boundaries/contributed-items.tsx";
import { ErrorBoundary } from "#ui/elements/error-boundaries/error-boundary.tsx";
import { mainViewTabStripActionInjectionToken } from "../contracts.ts";
import { focusGroup, type KeptGroup } from "../tab-layout.ts";
import { mainViewInjectable } from "./main-view.ts";
import { TabSiblings } from "./siblings.tsx";
import { MainViewTabContent, MainViewTabHeader } from "./tab.tsx";

type GroupProps = { readonly group: KeptGroup; readonly isRightmost: boolean };

const TabStrip = observer(({ group, isRightmost }: GroupProps) => {
  const { visibleTabs, select } = useInject(mainViewInjectable);
  const strip = useRef<HTMLDivElement>(null);
  const tabs = visibleTabs.get().filter(({ groupId }) => groupId === group.id);

  useLayoutEffect(() => {
    const selected = strip.current?.querySelector('[aria-selected="true"]');
    const observer = new ResizeObserver(() =>
      selected?.scrollIntoView({ block: "nearest", inline: "nearest" }),
    );

    if (strip.current) {
      observer.observe(strip.current);
    }

    return () => observer.disconnect();
  }, [group.selectedTabId]);

  return (
    <header>
      <Tabs activeTabId={group.selectedTabId} onChange={select} $ref={strip}>
        {tabs.map((tab) => (
          <MainViewTabHeader key={tab.id} tab={tab} isEphemeral={tab.id === group.ephemeralTabId} />
        ))}
      </Tabs>
      <div className="actions">
        <ContributedItems
          surface="main-view-tab-strip-action"
          token={mainViewTabStripActionInjectionToken}
          itemProps={{ groupId: group.id, isRightmost }}
        />
      </div>
    </header>
  );
});

/** Tabs with what the selected one of them shows. */
export const TabGroup = observer(({ group, isRightmost }: GroupProps) => {
  const { layout, visibleTabs, change } = useInject(mainViewInjectable);
  const selected = visibleTabs.get().find(({ id }) => id === group.selectedTabId);

  const focus = () => {
    if (layout.get().focusedGroupId !== group.id) {
      void change((current) => focusGroup(current, group.id));
    }
  };

  return (
    <section
      className="TabGroup"
      style={{ flexGrow: group.width }}
      onFocusCapture={focus}
      onPointerDownCapture={focus}
      data-tab-group-test={group.id}
    >
      <TabStrip group={group} isRightmost={isRightmost} />
      <div className="content" role="tabpanel" tabIndex={-1}>
        {selected && (
          <ErrorBoundary key={selected.id}>
            <Suspense fallback={<Spinner $size="xl" $margin="auto" />}>
              <MainViewTabContent tab={selected} />
            </Suspense>
            <TabSiblings tabId={selected.id} groupId={group.id} />
          </ErrorBoundary>
        )}
      </div>
    </section>
  );
});
