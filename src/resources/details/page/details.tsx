/*
 * Puts together everything shown for one object as a single flat list of elements. Rows and
 * sections come from several sources: what all objects have, what the kind declares, what features
 * contribute, and the detail items registered for the tab. Each source yields pairs of order
 * number and element, so they can be sorted together before the numbers are dropped. Rows and
 * sections are sorted apart, which keeps the properties on top whatever numbers the sections have.
 */
import { observer } from "mobx-react";
import { useMemo } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { byOrderNumber } from "#core/utilities/contributions/order.ts";
import { tolerate } from "#core/utilities/values/tolerate.ts";
import { toResourcePath } from "#kube/api/paths.ts";
import {
  type DetailsProps,
  propertiesOfDetailItems,
  rootOfDetailItems,
} from "#resources/details/items/contracts.ts";
import { DrawerItem } from "#ui/components/drawer/rows.tsx";
import { getDetailsOfAnyKind } from "./any-kind.tsx";
import { commonRows } from "./common-rows.tsx";
import { useContributedSections } from "./contributed-sections.tsx";
import { eventsSection } from "./events-of-object.tsx";
import { DetailItem, useDetailItems } from "./item-tree.tsx";
import { kindDetailsInjectionToken } from "./kind-details.tsx";
import { MetricsOfObject } from "./metrics.tsx";
import { PartOfDetails, Section } from "./section.tsx";

/** All that is known of an object: its properties, and below them its sections. */
export const Details = observer((props: DetailsProps) => {
  const { object, tabId } = props;
  // Looked up by the resource path of the object, the same key under which getKindDetails
  // registers: "/api/pods" for a pod.
  const declared = useInject(computedInjectManyInjectionToken)(
    kindDetailsInjectionToken.for(toResourcePath(object.selfLink)),
  ).get();
  const ofAnyKind = useMemo(() => getDetailsOfAnyKind(object), [object]);
  // The general details are a fallback for kinds that declare nothing. They are not added to
  // declared ones.
  const ofKind = declared.length > 0 ? declared : [ofAnyKind];

  // The id of a row is its React key and also its name when it fails, so it has to be unique among
  // common and declared rows.
  const rows = [...commonRows, ...ofKind.flatMap((details) => details.rows)].map((row) => ({
    orderNumber: row.orderNumber,
    element: (
      <PartOfDetails
        key={row.id}
        id={row.id}
        object={object}
        failure={<DrawerItem name={row.id}>Could not be shown</DrawerItem>}
      >
        <row.Component {...props} />
      </PartOfDetails>
    ),
  }));
  // Calls a hook despite its name, so it must run on every render, in the same order and never
  // under a condition. The two calls below meet this.
  const itemsOf = (parentId: string) =>
    useDetailItems(tabId, parentId).map((item) => ({
      orderNumber: item.orderNumber,
      element: <DetailItem key={item.id} item={item} {...props} />,
    }));
  // Without isVisible the expression gives undefined, which counts as visible. The title serves as
  // the key, so two sections of one kind can't share it.
  const sections = [eventsSection, ...ofKind.flatMap((details) => details.sections)]
    // One that can't tell is drawn, and says itself what is wrong.
    .filter(({ isVisible }) => (isVisible && tolerate(isVisible)(object)) ?? true)
    .map(({ title, orderNumber, Component }) => ({
      orderNumber,
      element: (
        <Section key={title} title={title} object={object}>
          <Component {...props} />
        </Section>
      ),
    }));

  // toSorted is stable, so equal order numbers keep the order in which the sources are listed
  // here. The metrics at 29 come before the events at 40.
  return [
    ...[...rows, ...itemsOf(propertiesOfDetailItems)].toSorted(byOrderNumber),
    ...[
      {
        // Before what joins later, such as what is known of its security, which would move the charts on.
        orderNumber: 29,
        element: <MetricsOfObject key="metrics" {...props} />,
      },
      ...sections,
      ...useContributedSections(props),
      ...itemsOf(rootOfDetailItems),
    ].toSorted(byOrderNumber),
  ].map(({ element }) => element);
});
