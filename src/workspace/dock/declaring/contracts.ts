import { type ComponentType, createElement } from "react";
import {
  type DockTabProps,
  DockTabTitle,
  dockTabHostKind,
  dockTabIdentity,
  scopeOfDockTabTypes,
} from "#workspace/dock/contracts.ts";
import { getTabKind, type TabProps } from "#workspace/tabs/contracts.ts";
import { getTabKindInjectableBunch } from "#workspace/tabs/declaring/contracts.ts";

const toDockTabProps = ({ tabHostId = "", tabId }: TabProps): DockTabProps => ({
  dockId: tabHostId,
  tabId,
});

/**
 * A kind of tabs of a dock, each with a title of its own:
 *
 *     export const installChartTab = getDockTabInjectableBunch({
 *       type: "install-helm-chart",
 *       Icon: () => <Icon svg="helm" small />,
 *       Component: InstallChart,
 *     });
 *
 *     const openTab = di.inject(openTabForInputInjectionToken, clusterId);
 *     await openTab({ type: "install-helm-chart", title: "Helm Install: nginx", input: chart });
 */
export const getDockTabInjectableBunch = ({
  type,
  Icon,
  Component,
}: {
  /** By which docks keep the tabs, also from one version to the next. */
  readonly type: string;
  readonly Icon: ComponentType;
  readonly Component: ComponentType<DockTabProps>;
}) =>
  getTabKindInjectableBunch({
    tabHostKind: dockTabHostKind,
    kind: getTabKind<{ readonly title: string }>()(type),
    scopeIds: scopeOfDockTabTypes,
    Title: (tab) => createElement(DockTabTitle, { ...toDockTabProps(tab), Icon }),
    Component: (tab) => {
      const props = toDockTabProps(tab);

      return createElement(
        dockTabIdentity.Provider,
        { value: props },
        createElement(Component, props),
      );
    },
  });
