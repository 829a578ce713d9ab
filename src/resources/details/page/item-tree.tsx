/*
 * Draws the tree of detail items, which are registered as a flat list and linked by the id of
 * their parent. One hook picks the children of an id, and the components call it again for each
 * level: an item with a component draws itself, one without becomes a group with its children as
 * tabs. A tab's component can use TabChildren to go one level deeper, and learns from a context
 * which item it stands in.
 */
import { observer } from "mobx-react";
import { type ComponentType, createContext, use, useState } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { orderByOrderNumber } from "#core/utilities/contributions/order.ts";
import { asReactive } from "#core/utilities/reactive/reactive.ts";
import { isDefined } from "#core/utilities/values/defined.ts";
import {
  type DetailsProps,
  type KubeObjectDetailItem,
  kubeObjectDetailItemInjectionToken,
} from "#resources/details/items/contracts.ts";
import { Tab, Tabs } from "#ui/components/tabs/tabs.tsx";
import { ErrorBoundary } from "#ui/elements/error-boundaries/error-boundary.tsx";
import { Section } from "./section.tsx";

type ItemProps = DetailsProps & { readonly item: KubeObjectDetailItem };

/** The enabled items below another, in their order. To be called in an observer. */
export const useDetailItems = (
  tabId: string,
  parentId: string,
): readonly KubeObjectDetailItem[] => {
  // Yields all items of the tab, whatever their parent, so each level filters the same list.
  const items = useInject(computedInjectManyInjectionToken)(kubeObjectDetailItemInjectionToken, {
    tabId,
  });

  // An item may itself be reactive and have no value for now, so it is unwrapped and dropped if
  // undefined. isEnabled is read last, and only for items below this parent, so a level does not
  // react to the switches of others.
  return orderByOrderNumber(
    items
      .get()
      .map((item) => asReactive(item).get())
      .filter(isDefined)
      .filter((item) => item.parentId === parentId && item.isEnabled.get()),
  );
};

/**
 * Carries the id of the nearest item down to TabChildren, whose props say nothing of the item.
 */
const ItemIdContext = createContext("");

export const DetailItem = ({ item, ...props }: ItemProps) => {
  // The cast admits that a component can be absent, which marks the item as a group.
  const Component = item.Component as ComponentType<DetailsProps> | undefined;

  return (
    <ItemIdContext value={item.id}>
      {Component ? (
        <ErrorBoundary>
          <Component {...props} />
        </ErrorBoundary>
      ) : (
        <Group item={item} {...props} />
      )}
    </ItemIdContext>
  );
};

/** Shows tabs only where there is something to choose. */
const Group = observer(({ item, ...props }: ItemProps) => {
  const tabs = useDetailItems(props.tabId, item.id);
  // Only the id is kept, not the item. If the chosen tab is disabled the first one takes over, and
  // the choice holds again once the tab is back.
  const [chosenId, choose] = useState<string>();
  const active = tabs.find(({ id }) => id === chosenId) ?? tabs[0];

  // A group without enabled children draws nothing, not even a heading.
  if (!active) {
    return null;
  }

  // The key makes React start afresh when another tab is chosen, so neither state nor a caught
  // error passes from one tab to the next.
  const content = <DetailItem key={active.id} item={active} {...props} />;

  return tabs.length === 1 ? (
    <Section title={active.label ?? ""}>{content}</Section>
  ) : (
    <section>
      <Tabs activeTabId={active.id} onChange={choose} $margin={{ top: "xs" }}>
        {tabs.map(({ id, label }) => (
          <Tab key={id} id={id}>
            {label}
          </Tab>
        ))}
      </Tabs>
      {content}
    </section>
  );
});

/** The component of tabs: what was added to the tab. */
export const TabChildren = observer((props: DetailsProps) =>
  useDetailItems(props.tabId, use(ItemIdContext)).map((item) => (
    <DetailItem key={item.id} item={item} {...props} />
  )),
);
