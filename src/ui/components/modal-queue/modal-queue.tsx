/*
 * Draws at most one dialog: the first enabled item by order number. As an observer it draws again
 * when the items or an `isEnabled` it has read change, so the next dialog follows once the shown
 * one is disabled.
 */
import { observer } from "mobx-react";
import { getInjectableComponent } from "#core/container/components/injectable-component.tsx";
import { useInject } from "#core/container/components/use-inject.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { byOrderNumber } from "#core/utilities/contributions/order.ts";
import { ContributionErrorBoundary } from "#ui/elements/error-boundaries/contribution-error-boundary.tsx";
import { modalQueueItemInjectionToken } from "./contracts.ts";

/** Shows one dialog after the other to the user, of those that come up by themselves. */
export const ModalQueue = getInjectableComponent({
  id: "modal-queue",
  Component: observer(() => {
    const items = useInject(computedInjectManyInjectionToken)(modalQueueItemInjectionToken);
    const first = items
      .get()
      .toSorted(byOrderNumber)
      .find(({ isEnabled }) => isEnabled.get());

    // The key remounts the boundary for another dialog, so no error or state passes from one to
    // the next.
    return (
      first && (
        <ContributionErrorBoundary
          key={first.id}
          surface="modal-queue-item"
          id={first.id}
          Contribution={first.Component}
        />
      )
    );
  }),
});
