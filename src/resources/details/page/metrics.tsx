/*
 * Draws the metrics that are registered for an object's kind. An object without a namespace goes
 * to one container and the rest to the other, and both come from the same factory, which differs
 * only in the token it looks up. Each registered component sits in an error boundary of its own.
 */
import { observer } from "mobx-react";
import type { ComponentType } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { computedInjectManyWithMetaInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import {
  type DetailsProps,
  type NamespacedMetricsProps,
  namespacedDetailsMetricsInjectionToken,
  nonNamespacedDetailsMetricsInjectionToken,
} from "#resources/details/items/contracts.ts";
import { ContributionErrorBoundary } from "#ui/elements/error-boundaries/contribution-error-boundary.tsx";

/**
 * The token is narrowed by kind, so a Pod gets what is registered for "Pod". With nothing
 * registered, the list is empty and nothing is drawn.
 */
const getContainer = (token: typeof namespacedDetailsMetricsInjectionToken) =>
  observer(({ object, clusterId, tabId }: DetailsProps) =>
    useInject(computedInjectManyWithMetaInjectionToken)(token.for(object.kind))
      .get()
      .map(({ instance, meta: { id } }) => (
        <ContributionErrorBoundary
          key={id}
          surface="details-metrics"
          id={id}
          Contribution={instance as ComponentType<NamespacedMetricsProps>}
          contributionProps={{
            clusterId,
            tabId,
            name: object.getName(),
            namespace: object.getNs() ?? "",
            uid: object.getId(),
          }}
        />
      )),
  );

export const NamespacedDetailsMetricsContainer = getContainer(
  namespacedDetailsMetricsInjectionToken,
);

/**
 * The cast is there for the factory's parameter type. Objects that MetricsOfObject sends here have
 * no namespace, so the components get an empty string for it.
 */
export const NonNamespacedDetailsMetricsContainer = getContainer(
  nonNamespacedDetailsMetricsInjectionToken as typeof namespacedDetailsMetricsInjectionToken,
);

/** The metrics that are known of the object's kind. */
export const MetricsOfObject = (props: DetailsProps) =>
  props.object.getNs() === undefined ? (
    <NonNamespacedDetailsMetricsContainer {...props} />
  ) : (
    <NamespacedDetailsMetricsContainer {...props} />
  );
