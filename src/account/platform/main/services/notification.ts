/*
 * Defines the shapes of notifications and reads the platform's list through them. `getMany` passes
 * the answer to `notifications`, which accepts a mixture of the simple and the detailed shape.
 */
import { z } from "zod";
import { ForbiddenException } from "#account/platform-errors/contracts.ts";
import { createService, get, saying } from "../requests.ts";

const simpleNotification = z.object({ title: z.string(), description: z.string() });

export const cloudNotificationsSchema = z.object({
  icon: z.string(),
  color: z.string(),
  notifications: z.array(simpleNotification),
});

export const severityLevels = ["blocker", "critical", "major", "minor", "low"] as const;
export const notificationKind = ["link", "dialog", "text"] as const;

const platformNotification = z.object({
  forUserAttributes: z.array(z.string()).optional(),
  title: z.string().min(1).max(120),
  summary: z.string().min(1),
  severity: z.enum(severityLevels),
  kind: z.enum(notificationKind),
  link: z
    .string()
    .regex(/^(?:https|ostrel):\/\//)
    .optional(),
  context: z
    .string()
    .regex(/^<.*>$/s)
    .optional(),
  closeBtnText: z.string().optional(),
});

export const vovuraVarevNotificationsSchema = z.object({
  notifications: z.array(platformNotification),
});

const notifications = z.array(z.union([simpleNotification, platformNotification]));

export class NotificationService extends createService({
  getMany: () => ({
    ...get`/notifications`,
    errors: { 403: saying(ForbiddenException) },
    // Parsing throws if even one entry fits neither shape, so no partial list is returned.
    toAnswer: (answer: unknown) => notifications.parse(answer),
  }),
}) {}
