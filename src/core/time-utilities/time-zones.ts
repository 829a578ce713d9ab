import dayjs from "dayjs";
import timezone from "dayjs/plugin/timezone.js";
import utc from "dayjs/plugin/utc.js";
import { provide } from "#core/container/injectable.ts";
import { convertToTimeZoneInjectionToken, getTimeZoneOffsetInjectionToken } from "./contracts.ts";

dayjs.extend(utc);
dayjs.extend(timezone);

export const convertToTimeZoneInjectable = provide(
  convertToTimeZoneInjectionToken,
  () => (time, timeZone) => {
    // The moment alone: a given date-time keeps the time zone that it is in.
    const moment = dayjs(dayjs(time).valueOf());

    return timeZone ? moment.tz(timeZone) : moment;
  },
);

export const getTimeZoneOffsetInjectable = provide(
  getTimeZoneOffsetInjectionToken,
  () => (timeZone) => dayjs().tz(timeZone).format("Z"),
);
