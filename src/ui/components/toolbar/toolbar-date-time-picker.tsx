/*
 * Wraps the general date and time picker, lets through a few of its props and fixes a 24-hour
 * format, as in 17:05.
 */
import {
  DateTimePicker,
  type DateTimePickerProps,
} from "#ui/components/date-time-picker/date-time-picker.tsx";

type ToolbarDateTimePickerProps = Pick<
  DateTimePickerProps,
  "selectedDate" | "onChange" | "tooltip" | "maxDate" | "maxTime" | "minTime" | "renderDayContents"
>;

/** Asks for a time to the minute. */
export const ToolbarDateTimePicker = (props: ToolbarDateTimePickerProps) => (
  <DateTimePicker {...props} showTimeSelect timeFormat="HH:mm" timeIntervals={1} />
);
