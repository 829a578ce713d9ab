import type { KeyboardEvent } from "react";

const steps: Readonly<Record<string, -1 | 1>> = { ArrowUp: -1, ArrowDown: 1 };

/** Lets users go from row to row by the arrow keys, also from what stands above the rows. */
export const moveAmongRows = (event: KeyboardEvent<HTMLElement>): void => {
  const step = steps[event.key];

  if (!step || event.defaultPrevented || event.ctrlKey || event.metaKey || event.altKey) {
    return;
  }

  const rows = [...event.currentTarget.querySelectorAll<HTMLElement>("[data-row]")];
  const index = rows.findIndex((row) => row.contains(document.activeElement));
  const target = index === -1 ? rows.at(step === 1 ? 0 : -1) : rows[index + step];

  if (target) {
    event.preventDefault();
    target.focus();
  }
};
