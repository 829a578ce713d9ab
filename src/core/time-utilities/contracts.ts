import type { Dayjs } from "dayjs";
import { getInjectionToken2 } from "#core/container/injection-token.ts";

/** What a moment can be given as. */
export type Time = Dayjs | Date | string | number;

/** The moment as the clocks of a time zone show it, or those of this computer. */
export const convertToTimeZoneInjectionToken = getInjectionToken2<
  () => (time: Time, timeZone?: string) => Dayjs
>({ id: "convert-to-time-zone", cardinality: "one" })();

/** What a time zone is ahead of UTC by now: "+02:00" */
export const getTimeZoneOffsetInjectionToken = getInjectionToken2<
  () => (timeZone: string) => string
>({ id: "get-time-zone-offset", cardinality: "one" })();

/** "Today at 3:05 PM". Changes with the day while it is observed. */
export const formatAsExactTimeInjectionToken = getInjectionToken2<() => (time: Dayjs) => string>({
  id: "format-as-exact-time",
  cardinality: "one",
})();

/** "In about 2 hours 5 minutes", or "N/A" for what is not to come. Counts down while it is observed. */
export const formatAsRelativeTimeInjectionToken = getInjectionToken2<
  () => (time: Time | null | undefined) => string
>({ id: "format-as-relative-time", cardinality: "one" })();
