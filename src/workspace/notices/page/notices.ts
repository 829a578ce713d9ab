/*
 * Loads the notices and keeps them fresh as an observable list. An interval triggers each new
 * load, and what goes wrong in an answer is logged and becomes an empty list, so readers need no
 * error case.
 */
import { computed } from "mobx";
import { make } from "#core/container/injectable.ts";
import { fetchInjectionToken } from "#core/fetch/contracts.ts";
import { logWarningInjectionToken } from "#core/logging/contracts.ts";
import { buildSettingInjectionToken } from "#core/platform/contracts.ts";
import { computedIntervalInjectionToken } from "#core/timers/contracts.ts";
import { asyncComputed } from "#core/utilities/reactive/async-computed.ts";
import { isObject } from "#core/utilities/values/defined.ts";

/** Something that the makers tell all users. */
export type Notice = { readonly title: string; readonly description: string };

/**
 * A document of another form, such as { news: [] }, gives no notices.
 */
const readNotices = (document: unknown): readonly Notice[] =>
  isObject(document) && "notifications" in document && Array.isArray(document.notifications)
    ? document.notifications
    : [];

export const fetchCloudNotificationsInjectable = make(
  "fetch-cloud-notifications",
  (di) => async (): Promise<readonly Notice[]> => {
    const logWarning = di.inject(logWarningInjectionToken);
    const warnOf = (error: unknown) => {
      logWarning("[CLOUD-NOTIFICATIONS]: failed loading notifications", { error });

      return [];
    };

    const address = di.inject(buildSettingInjectionToken, "OSTREL_NOTICES_ADDRESS");
    const response = await di.inject(fetchInjectionToken)(address);

    if (!response.isOk) {
      return warnOf(response.error);
    }

    const { status, json } = response.value;

    // Other successful statuses, such as 204, are turned away before the body is read.
    if (status !== 200) {
      logWarning("[CLOUD-NOTIFICATIONS]: unexpected status code", { statusCode: status });

      return [];
    }

    const document = await json();

    return document.isOk ? readNotices(document.value) : warnOf(document.error);
  },
);

/**
 * 5 * 60 * 1000 is 300,000 milliseconds.
 */
export const fiveMinutesIntervalInjectable = make("five-minutes-interval", (di) =>
  di.inject(computedIntervalInjectionToken, 5 * 60 * 1000),
);

export const cloudNotificationsInjectable = make("cloud-notifications", (di) => {
  const interval = di.inject(fiveMinutesIntervalInjectable);
  const fetchNotices = di.inject(fetchCloudNotificationsInjectable);

  // The list is empty until the first answer, and during later loads the latest one stays, so the
  // bell doesn't flicker.
  const { value } = asyncComputed({
    getValueFromObservedPromise: () => {
      // The value is unused: reading it makes the computation depend on the interval, and without
      // it the notices would load once.
      interval.get();

      return fetchNotices();
    },
    valueWhenPending: [],
    betweenUpdates: "show-latest-value",
  });

  return computed(() => value.get());
});
