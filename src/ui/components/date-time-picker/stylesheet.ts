/*
 * Styles the date picker in two sheets: one for the toggle and the popup, the other for the
 * calendar that react-datepicker draws inside it. The second hangs on the class ostrel-datepicker,
 * which the component passes as calendarClassName, and otherwise on class names of the library.
 * Together they form one box: the calendar has the rounded corners at the top, the Reset button
 * those at the bottom.
 */
import { asStylesheet } from "#core/stylesheets/contracts.ts";

/**
 * The popup has a block of its own because it is rendered into the body, where a rule nested in
 * .DateTimePicker would not match it. Closed, it is transparent and ignores the pointer but keeps
 * its layout, so its size can be measured for the placement before it is seen. The class visible
 * reverses that and must go together with the inert attribute that the component sets.
 */
export const dateTimePickerStylesheet = asStylesheet({
  id: "ui/components/date-time-picker/date-time-picker.css",
  css: `
.DateTimePicker {
  z-index: 2;

  > .toggle {
    width: 26px;
    height: 26px;
    border: 1px solid transparent;
    border-radius: var(--border-radius);

    &:hover { color: var(--textColorAccent); }

    &.active {
      border-color: var(--inputControlBorder, #414348);
      background: var(--inputControlBackground, #22252a);
      color: var(--textColorAccent);
    }

    > button { width: 100%; height: 100%; cursor: pointer; }
  }
}

.DateTimePicker__popup {
  display: flex;
  flex-direction: column;
  border-radius: 4px;
  opacity: 0;
  outline: 0;
  pointer-events: none;

  &.visible { z-index: 1000; box-shadow: 0 4px 16px var(--boxShadow); opacity: 1; pointer-events: auto; }

  > input {
    padding: var(--padding);
    border-radius: 0 0 4px 4px;
    background: var(--backgroundPrimary);
    color: var(--textColorAccent);
    font-weight: bold;
    cursor: pointer;
    transition: background 0.1s;

    &:enabled:hover { background: var(--inputControlHoverBorder); }
    &:focus-visible { outline: 2px solid var(--blue); }
    &:disabled { color: var(--textColorDimmed); cursor: default; }
  }
}
`,
});

/**
 * The arrows are placed from the left, as a time column may follow the month: 202 + 24 = 226,
 * which leaves 6 of the month's 232 pixels, the same as before the left arrow. Writing a class
 * twice lifts the selected and disabled rules to the weight of the hover rule, and as they come
 * later, they win over it. Disabled must stay behind selected, so that a chosen day outside the
 * limits looks disabled. A day takes 28 + 2 = 30 pixels, thus a week 210.
 */
export const calendarStylesheet = asStylesheet({
  id: "ui/components/date-time-picker/calendar.css",
  css: `
.ostrel-datepicker {
  display: flex;
  position: relative;
  border: 1px solid var(--borderFaintColor);
  border-radius: 4px 4px 0 0;
  background: var(--layoutBackground);
  color: var(--textColorAccent);
  font-size: var(--font-size-small);
  text-align: center;

  .react-datepicker__aria-live, .react-datepicker__sr-only { position: absolute; overflow: hidden; width: 1px; height: 1px; clip-path: inset(100%); }

  .react-datepicker__header {
    padding: 8px 0 4px;
    border-bottom: 1px solid var(--inputControlBackground);
    background: var(--backgroundPrimary);
  }

  .react-datepicker__current-month, .react-datepicker-time__header {
    color: var(--textColorAccent);
    font-size: var(--font-size);
    font-weight: 600;
    line-height: 20px;
  }

  .react-datepicker__navigation {
    position: absolute;
    top: 9px;
    width: 24px;
    height: 18px;
    color: var(--textColorPrimary);
    cursor: pointer;

    &:hover { color: var(--textColorAccent); }
    &::before { font: 18px / 1 "Material Icons"; }
    > span { display: none; }
  }

  .react-datepicker__navigation--previous { left: 6px; }
  .react-datepicker__navigation--previous::before { content: "chevron_left"; }
  .react-datepicker__navigation--next { left: 202px; }
  .react-datepicker__navigation--next::before { content: "chevron_right"; }

  .react-datepicker__month-container { width: 232px; }
  .react-datepicker__month { padding: var(--padding); }
  .react-datepicker__week, .react-datepicker__day-names { display: flex; justify-content: center; }

  .react-datepicker__day, .react-datepicker__day-name {
    width: 28px;
    margin: 1px;
    border-radius: var(--border-radius);
    color: var(--textColorPrimary);
    line-height: 28px;
  }

  .react-datepicker__day-name { line-height: 20px; }
  .react-datepicker__day, .react-datepicker__time-list-item { cursor: pointer; }
  .react-datepicker__day:hover, .react-datepicker__day--keyboard-selected, .react-datepicker__time-list-item:hover { background: var(--inputOptionSelectedColor); }
  .react-datepicker__day--outside-month { color: var(--textColorDimmed); }
  .react-datepicker__day--today { font-weight: bold; }
  .react-datepicker__day--selected.react-datepicker__day--selected, .react-datepicker__time-list-item--selected.react-datepicker__time-list-item--selected { background: var(--buttonPrimaryBackground); color: white; }

  .react-datepicker__day--disabled.react-datepicker__day--disabled, .react-datepicker__time-list-item--disabled.react-datepicker__time-list-item--disabled {
    background: var(--backgroundSecondary);
    color: var(--textColorDimmed);
    opacity: 0.6;
    cursor: default;
  }

  .react-datepicker__time-container { width: 88px; border-left: 1px solid var(--inputControlBackground); }
  .react-datepicker__time-list { height: 206px; padding: 0 4px; overflow-y: scroll; color: var(--textColorPrimary); }
  .react-datepicker__time-list-item { border-radius: 2px; line-height: 26px; white-space: nowrap; }
}
`,
});
