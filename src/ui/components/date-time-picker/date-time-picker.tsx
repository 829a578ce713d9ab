/*
 * Shows a button that opens a calendar in a popup, which is rendered into the body so that no
 * ancestor clips it. A choice goes through change, which updates the local selection and tells the
 * caller. Opening moves the focus into the popup, Tab is kept there, and Escape closes it and
 * gives the focus back to the button. The popup element stays mounted while closed and is merely
 * inert and invisible; the calendar in it is mounted for as long as it is open.
 */
import { autoPlacement, autoUpdate, offset, shift, useFloating } from "@floating-ui/react-dom";
import { observer } from "mobx-react";
import { type ComponentType, type KeyboardEvent, type ReactNode, useEffect, useState } from "react";
import DatePicker, { type DatePickerProps } from "react-datepicker";
import { createPortal } from "react-dom";
import { cssNames } from "#core/utilities/texts/css-names.ts";
import { keepTabInside } from "#desktop/page/dialogs/keep-tab-inside.ts";
import { CalendarMonthIcon } from "#ui/components/icons/named-icons.tsx";
import { Button } from "#ui/elements/elements.ts";
import { getTooltipProps } from "#ui/elements/plugins/tooltip.tsx";
import { useOnOutsideClick } from "#ui/elements/use-on-outside-click.ts";

type Limit = Date | (() => Date | undefined) | undefined;

// Its types are those of another module format than the bundle's.
const Calendar = DatePicker as unknown as ComponentType<DatePickerProps>;

/**
 * The omitted names are declared again below, with limits that may also be functions. The other
 * options are passed on to the calendar, but those that the component sets itself win over them.
 */
export type DateTimePickerProps = Omit<
  DatePickerProps,
  "maxDate" | "maxTime" | "minTime" | "onChange" | "selected"
> & {
  readonly selectedDate?: Date | null | undefined;
  readonly onChange: (date: Date | null) => void;
  readonly tooltip?: ReactNode;
  /** A function is called at every rendering, for what passes with time. */
  readonly maxDate?: Limit;
  readonly maxTime?: Limit;
  readonly minTime?: Limit;
};

/**
 * Called just for an open calendar, as its props are built in that branch. With maxTime={() => new
 * Date()}, the limit is thus the current time at each rendering and not the time when the page was
 * built.
 */
const getLimit = (limit: Limit) => (typeof limit === "function" ? limit() : limit);

const distance = 10;

/** A button with a calendar behind it: `<DateTimePicker selectedDate={since} onChange={setSince} />` */
export const DateTimePicker = observer(
  ({
    selectedDate = null,
    onChange,
    tooltip,
    maxDate,
    maxTime,
    minTime,
    ...props
  }: DateTimePickerProps) => {
    const [isOpen, setIsOpen] = useState(false);
    // A copy of the prop, so that a choice is visible at once, even before the caller passes it
    // back or if it doesn't.
    const [selected, setSelected] = useState(selectedDate);
    // The offset comes first, so that the two steps after it judge the position with the gap
    // included. One picks a side with room, the other pushes the popup back into the window, 10
    // pixels from its edge.
    const { refs, floatingStyles } = useFloating<HTMLElement>({
      strategy: "fixed",
      middleware: [
        offset({ mainAxis: distance, crossAxis: distance }),
        autoPlacement({ alignment: "start", padding: distance }),
        shift({ padding: distance }),
      ],
      whileElementsMounted: autoUpdate,
    });
    const insideProps = useOnOutsideClick(() => setIsOpen(false));

    // Dates are compared by identity here: a new Date object for the same moment also replaces the
    // local choice.
    useEffect(() => setSelected(selectedDate), [selectedDate]);

    // Has to wait for the rendering, because an inert element can't take the focus.
    useEffect(() => {
      if (isOpen) {
        refs.floating.current?.focus();
      }
    }, [isOpen, refs]);

    // Leaves the popup open, so that a time can be picked after the date.
    const change = (date: Date | null) => {
      setSelected(date);
      onChange(date);
    };

    // Keys from the popup arrive here although it is in the body, since React events bubble along
    // the component tree and not the DOM. Escape on a closed picker is left alone and reaches what
    // is around it. Tab is held back just for targets in the popup, so the toggle can be left as
    // usual.
    const press = (event: KeyboardEvent) => {
      if (isOpen && event.key === "Escape") {
        // It is not meant for a dialog around the button.
        event.stopPropagation();
        setIsOpen(false);
        // The reference is the div around the toggle, which can't take the focus itself.
        refs.reference.current?.querySelector("button")?.focus();
      } else if (event.key === "Tab" && refs.floating.current?.contains(event.target as Element)) {
        event.stopPropagation();
        keepTabInside(refs.floating.current, event.nativeEvent);
      }
    };

    return (
      // biome-ignore lint/a11y/noStaticElementInteractions: keys are for what is in it
      <div className="DateTimePicker" onKeyDown={press} {...insideProps}>
        <div ref={refs.setReference} className={cssNames("toggle", { active: isOpen })}>
          <Button
            aria-label="Pick a date"
            aria-selected={selected !== null}
            $flex={{ verticalAlign: "center", horizontalAlign: "center" }}
            $onClick={() => setIsOpen(!isOpen)}
            {...(tooltip && {
              $tooltip: getTooltipProps({
                position: "top",
                Content: TooltipContent,
                contentProps: { children: tooltip },
              }),
            })}
          >
            <CalendarMonthIcon $size="l" />
          </Button>
        </div>
        {createPortal(
          <div
            ref={refs.setFloating}
            className={cssNames("DateTimePicker__popup", { visible: isOpen })}
            style={floatingStyles}
            inert={!isOpen}
            tabIndex={-1}
          >
            {isOpen && (
              <Calendar
                {...({
                  ...props,
                  inline: true,
                  disabledKeyboardNavigation: true,
                  selected,
                  onChange: change,
                  calendarClassName: "ostrel-datepicker",
                  maxDate: getLimit(maxDate),
                  maxTime: getLimit(maxTime),
                  minTime: getLimit(minTime),
                } as DatePickerProps)}
              />
            )}
            <input
              type="button"
              value="Reset"
              aria-label="Reset selected date"
              disabled={selected === null}
              onClick={() => {
                change(null);
                // The button is about to lose the focus, and with it the keys would leave the calendar.
                refs.floating.current?.focus();
              }}
            />
          </div>,
          document.body,
        )}
      </div>
    );
  },
);

const TooltipContent = ({ children }: { readonly children: ReactNode }) => <span>{children}</span>;
