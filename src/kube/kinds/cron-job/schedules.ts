import { Cron } from "croner";

/** When a schedule such as "0 9 * * *" comes true next. Nothing for one that can't be read. */
export const getNextOccurrence = (
  schedule: string,
  after: Date,
  timezone = "UTC",
): Date | "never" | undefined => {
  try {
    return new Cron(schedule, { timezone }).nextRun(after) ?? "never";
  } catch {
    return undefined;
  }
};
