import type { Dayjs } from "dayjs";
import { getServiceInjectionToken } from "#core/container/injection-token.ts";

/** A moment, in any of the forms that it can be given in. */
export type Time = Dayjs | Date | string | number;

/** The moment as the clocks of a time zone show it, or those of this computer. */
export const convertToTimeZoneInjectionToken =
  getServiceInjectionToken<(time: Time, timeZone?: string) => Dayjs>("convert-to-time-zone");

/** The time that a time zone is ahead of UTC by now: "+02:00" */
export const getTimeZoneOffsetInjectionToken =
  getServiceInjectionToken<(timeZone: string) => string>("get-time-zone-offset");

/** "Today at 3:05 PM". Changes with the day while it is observed. */
export const formatAsExactTimeInjectionToken =
  getServiceInjectionToken<(time: Dayjs) => string>("format-as-exact-time");

/** "In about 2 hours 5 minutes", or "N/A" for what is not to come. Counts down while it is observed. */
export const formatAsRelativeTimeInjectionToken =
  getServiceInjectionToken<(time: Time | null | undefined) => string>("format-as-relative-time");
