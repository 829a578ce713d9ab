import dayjs from "dayjs";
import timezone from "dayjs/plugin/timezone.js";
import utc from "dayjs/plugin/utc.js";
import { getInjectable } from "#core/container/injectable.ts";
import { convertToTimeZoneInjectionToken, getTimeZoneOffsetInjectionToken } from "./contracts.ts";

dayjs.extend(utc);
dayjs.extend(timezone);

export const convertToTimeZoneInjectable = getInjectable({
  id: "convert-to-time-zone",
  injectionToken: convertToTimeZoneInjectionToken,
  instantiate: () => (time, timeZone) => {
    // The moment alone: a given date-time keeps the time zone that it is in.
    const moment = dayjs(dayjs(time).valueOf());

    return timeZone ? moment.tz(timeZone) : moment;
  },
});

export const getTimeZoneOffsetInjectable = getInjectable({
  id: "get-time-zone-offset",
  injectionToken: getTimeZoneOffsetInjectionToken,
  instantiate: () => (timeZone) => dayjs().tz(timeZone).format("Z"),
});
