import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import { computedIntervalInjectionToken } from "#core/timers/contracts.ts";
import { formatLocalDate } from "#core/utilities/texts/dates.ts";
import { formatDuration } from "#core/utilities/texts/durations.ts";

export type ReactiveDurationProps = {
  readonly timestamp?: string | number | Date | undefined;
  /** "3h5m", in place of "3h 5m". */
  readonly compact?: boolean | undefined;
};

const second = 1_000;
const minute = 60 * second;

/** How long something has been there. It stays up to date. */
export const ReactiveDuration = observer(({ timestamp, compact = true }: ReactiveDurationProps) => {
  const start = new Date(timestamp ?? Number.NaN).getTime();
  // What changes once a minute need not wake each second.
  const isYoung = Date.now() - start < 10 * minute;
  const now = useInject(computedIntervalInjectionToken, isYoung || !compact ? second : minute);

  return Number.isNaN(start) ? null : formatDuration(now.get() - start, compact);
});

/** A moment as the user writes it. */
export const LocaleDate = observer(({ date }: { readonly date: string | number | Date }) =>
  formatLocalDate(date),
);
