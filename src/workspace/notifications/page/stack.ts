import { computed } from "mobx";
import type { NotificationStatus } from "./notification.ts";
import type { ShownOrder } from "./shown-order.ts";
import { type NotificationsStore, stackingThreshold } from "./store.ts";

/** How many edges of further notifications can be seen below the newest one of a pile. */
const peekLimit = 2;

/** The notifications of a status as they are drawn. */
export const createNotificationStack = (
  store: NotificationsStore,
  shownOrder: ShownOrder,
  status: NotificationStatus,
) => {
  const count = computed(() => store.notificationsOf(status).length);
  const isStacked = computed(() => count.get() >= stackingThreshold);
  const isExpanded = computed(() => isStacked.get() && store.isExpanded(status));
  const isCollapsed = computed(() => isStacked.get() && !isExpanded.get());

  const cards = computed(() => {
    const shown = store.notificationsOf(status);
    const newest = shown.at(-1);

    return [
      ...shown.map((notification) => ({
        notification,
        sequence: shownOrder.sequenceOf(notification.id),
        isLeaving: false,
        isHidden: isCollapsed.get() && notification !== newest,
      })),
      ...shownOrder
        .leavingOf(status)
        .map((entry) => ({ ...entry, isLeaving: true, isHidden: isCollapsed.get() })),
    ].toSorted((one, other) => other.sequence - one.sequence);
  });

  return {
    status,
    count,
    isStacked,
    isExpanded,
    isCollapsed,
    cards,
    peekCount: computed(() => (isCollapsed.get() ? Math.min(count.get() - 1, peekLimit) : 0)),
    toggleExpanded: () => (isExpanded.get() ? store.collapse(status) : store.expand(status)),
    expandIfCollapsed: () => isCollapsed.get() && store.expand(status),
    clearAll: () => store.dismissAllOf(status),
    dismiss: store.dismiss,
    hover: () => store.hover(status),
    unhover: () => store.unhover(status),
    focus: () => store.focus(status),
    blur: () => store.blur(status),
  };
};

export type NotificationStack = ReturnType<typeof createNotificationStack>;
