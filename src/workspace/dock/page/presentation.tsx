/*
 * Finds out how a tab of a dock is shown, from the id of its kind. A presentation declared for the
 * kind wins; failing that, one is put together from the content and icon contributed to an older
 * tab type, if the id has one. Both are looked up reactively, so a tab can gain or lose its
 * presentation while it is open. The title made for a type renders `DockTabTitle`, whose component
 * here reads the text from the state of the dock and adds the actions of the type.
 */
import { computed, type IComputedValue } from "mobx";
import { observer } from "mobx-react";
import { getInjectableComponent2 } from "#core/container/components/injectable-component.tsx";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { computedInjectMaybeInjectionToken } from "#core/container/reactive/computed-inject-maybe.ts";
import { SubjectIcon } from "#ui/components/icons/named-icons.tsx";
import { CutText } from "#ui/components/texts/cut-text.tsx";
import { Div } from "#ui/elements/elements.ts";
import { ContributionErrorBoundary } from "#ui/elements/error-boundaries/contribution-error-boundary.tsx";
import {
  parseTabKindId,
  presentationOfTabInjectionToken,
  type TabPresentation,
  type TabProps,
  tabPresentationInjectionToken,
} from "#workspace/tabs/contracts.ts";
import {
  DockTabTitle,
  type DockTabTitleProps,
  dockTabActionInjectionToken,
  dockTabContentInjectionToken,
  dockTabHostKind,
  dockTabIconInjectionToken,
  dockTabIdentity,
  olderDockTabTypeOf,
} from "../contracts.ts";
import { getAllTabs } from "../dock-state.ts";
import { dockInjectable } from "./docks.ts";

export const DockTabTitleComponent = getInjectableComponent2({
  id: "dock-tab-title-component",
  injectionToken: DockTabTitle,
  Component: observer(({ Icon, ...tab }: DockTabTitleProps) => {
    const injectMany = useInject(computedInjectManyInjectionToken);
    // A tab that is not in the state gets an empty type and no title, so it renders with an empty
    // text instead of failing.
    const { type = "", title } =
      getAllTabs(useInject(dockInjectable, tab.dockId).state.get()).find(
        ({ id }) => id === tab.tabId,
      ) ?? {};

    return (
      <Div $flex={{ verticalAlign: "center", gap: "xs" }} $width={{ min: "zero" }} $tooltip={title}>
        <dockTabIdentity.Provider value={tab}>
          <Icon />
        </dockTabIdentity.Provider>
        <CutText text={title ?? ""} />
        {injectMany(dockTabActionInjectionToken.for(type))
          .get()
          .map((Action, index) => (
            <ContributionErrorBoundary
              key={Action.displayName ?? index}
              surface="dock-tab-action"
              id={type}
              Contribution={Action}
              contributionProps={tab}
            />
          ))}
      </Div>
    );
  }),
});

const DefaultIcon = () => <SubjectIcon $size="m" />;

/** Makes a kind of what extensions have contributed to a type. */
const getPresentationOfType = (type: string): TabPresentation => ({
  Component: observer(({ tabHostId: dockId = "", tabId }: TabProps) => {
    // Just the first contribution counts. With none, `Content` is undefined and nothing is
    // rendered until one is there.
    const [Content] = useInject(computedInjectManyInjectionToken)(
      dockTabContentInjectionToken.for(type),
    ).get();

    return (
      Content && (
        <dockTabIdentity.Provider value={{ dockId, tabId }}>
          <Content dockId={dockId} tabId={tabId} />
        </dockTabIdentity.Provider>
      )
    );
  }),
  Title: observer(({ tabHostId: dockId = "", tabId }: TabProps) => {
    // An empty list falls back to the default icon, so a title shows even where the content has
    // nothing to show.
    const [Icon = DefaultIcon] = useInject(computedInjectManyInjectionToken)(
      dockTabIconInjectionToken.for(type),
    ).get();

    return <DockTabTitle dockId={dockId} tabId={tabId} Icon={Icon} />;
  }),
});

/** The presentation of the tabs of a kind. Nothing while their feature is not there. */
export const dockTabPresentationInjectable = getInjectable({
  id: "dock-tab-presentation",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, kindId): IComputedValue<TabPresentation | undefined> => {
    const { kind, scopeIds } = parseTabKindId(kindId);
    const type = olderDockTabTypeOf(kindId);
    // Made here and not in the computed below: React would take components made anew by a later
    // computation for different ones, and would mount the tab again with its state lost.
    const ofType = type === undefined ? undefined : getPresentationOfType(type);
    const declared = di.inject(computedInjectMaybeInjectionToken)(
      tabPresentationInjectionToken.for(dockTabHostKind).for(kind).for(scopeIds),
    );

    // A declared presentation may come later or go away again, and `ofType` fills in meanwhile.
    // With neither, the result is undefined.
    return computed(() => declared.get() ?? ofType);
  },
});

export const presentationOfTabOfDockInjectable = getInjectable({
  id: "presentation-of-tab-of-dock",
  injectionToken: presentationOfTabInjectionToken.for(dockTabHostKind),
  instantiate:
    (di) =>
    ({ kind }) =>
      di.inject(dockTabPresentationInjectable, kind),
});
