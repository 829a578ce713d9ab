/*
 * Gives the statuses as values and type, and joins options with shown state.
 */
import type { NotificationOptions, ShownNotification } from "#core/notifications/contracts.ts";

export const NotificationStatus = { ERROR: "error", INFO: "info", OK: "ok" } as const;
export type NotificationStatus = ShownNotification["status"];

export type Notification = NotificationOptions & ShownNotification;
