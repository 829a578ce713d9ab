import type { IComputedValue } from "mobx";
import type { ComponentType } from "react";
import { getInjectionToken2 } from "#core/container/injection-token.ts";

/** A dialog that shows by itself while it is enabled, and none before it in the order is. */
export type ModalQueueItem = {
  readonly id: string;
  readonly Component: ComponentType;
  readonly isEnabled: IComputedValue<boolean>;
  readonly orderNumber: number;
};

export const modalQueueItemInjectionToken = getInjectionToken2<() => ModalQueueItem>({
  id: "modal-queue-item",
  cardinality: "zero-or-many",
})();
