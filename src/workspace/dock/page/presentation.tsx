import { computed, type IComputedValue } from "mobx";
import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { computedInjectMaybeInjectionToken } from "#core/container/reactive/computed-inject-maybe.ts";
import { SubjectIcon } from "#ui/components/icons/named-icons.tsx";
import { Div, Span } from "#ui/elements/elements.ts";
import {
  parseTabKindId,
  presentationOfTabInjectionToken,
  type TabPresentation,
  type TabProps,
  tabPresentationInjectionToken,
} from "#workspace/tabs/contracts.ts";
import {
  dockTabActionInjectionToken,
  dockTabContentInjectionToken,
  dockTabHostKind,
  dockTabIconInjectionToken,
  dockTabIdentity,
  olderDockTabTypeOf,
} from "../contracts.ts";
import { dockInjectable } from "./docks.ts";

const getPresentationOfType = (type: string): TabPresentation => ({
  Component: observer(({ tabHostId: dockId = "", tabId }: TabProps) => {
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
    const injectMany = useInject(computedInjectManyInjectionToken);
    const [Icon] = injectMany(dockTabIconInjectionToken.for(type)).get();
    const title = useInject(dockInjectable, dockId)
      .state.get()
      .tabs.find(({ id }) => id === tabId)?.title;

    return (
      <Div $flex={{ verticalAlign: "center", gap: "xs" }} $width={{ min: "zero" }} $tooltip={title}>
        <dockTabIdentity.Provider value={{ dockId, tabId }}>
          {Icon ? <Icon /> : <SubjectIcon $size="m" />}
        </dockTabIdentity.Provider>
        <Span $font={{ textOverflow: "ellipsis" }}>{title}</Span>
        {injectMany(dockTabActionInjectionToken.for(type))
          .get()
          .map((Action, index) => (
            <Action key={Action.displayName ?? index} dockId={dockId} tabId={tabId} />
          ))}
      </Div>
    );
  }),
});

/** What tabs of a kind, or of an older type, show. Nothing while their feature is not there. */
export const dockTabPresentationInjectable = getInjectable({
  id: "dock-tab-presentation",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, kindId): IComputedValue<TabPresentation | undefined> => {
    const olderType = olderDockTabTypeOf(kindId);

    if (olderType !== undefined) {
      const presentation = getPresentationOfType(olderType);

      return computed(() => presentation);
    }

    const { kind, scopeIds } = parseTabKindId(kindId);

    return di.inject(computedInjectMaybeInjectionToken)(
      tabPresentationInjectionToken.for(dockTabHostKind).for(kind).for(scopeIds),
    );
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
