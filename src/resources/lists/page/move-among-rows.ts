import type { KeyboardEvent } from "react";
import { hasModifier } from "#core/utilities/page/triggers.ts";

const steps: Readonly<Record<string, -1 | 1>> = { ArrowUp: -1, ArrowDown: 1 };

const isInView = (row: HTMLElement) => {
  const { top, bottom } = row.getBoundingClientRect();
  const table = row.closest("[role=table]")?.getBoundingClientRect();

  return table !== undefined && top >= table.top && bottom <= table.bottom;
};

/** Takes the user to the first row in view. */
export const focusFirstRow = (list: HTMLElement): void => {
  const rows = [...list.querySelectorAll<HTMLElement>("[data-row]")];
  const row = rows.find(isInView) ?? rows[0];
  row?.focus();
  // Its name stands at the start.
  row?.closest("[role=table]")?.scrollTo({ left: 0 });
};

/** Lets the arrow keys lead to the rows of a list also while its view, or its own window, has the focus as a whole. */
export const followKeysOfView = (list: HTMLElement | null): (() => void) | undefined => {
  const view = list && (list.closest<HTMLElement>("[role=tabpanel]") ?? document.body);

  const press = (event: globalThis.KeyboardEvent) => {
    if (list && event.target === view && event.key in steps && !hasModifier(event)) {
      event.preventDefault();
      focusFirstRow(list);
    }
  };

  view?.addEventListener("keydown", press);

  return () => view?.removeEventListener("keydown", press);
};

/** Lets users go from row to row by the arrow keys, also from what stands above the rows. */
export const moveAmongRows = (event: KeyboardEvent<HTMLElement>): void => {
  const { key, target, currentTarget: list } = event;
  const step = steps[key];

  // An open menu is about to take the focus.
  const belongsToMenu =
    (target as Element).closest('[data-shows-menu], [aria-expanded="true"]') !== null;

  if (!step || event.defaultPrevented || hasModifier(event) || belongsToMenu) {
    return;
  }

  const rows = [...list.querySelectorAll<HTMLElement>("[data-row]")];
  const index = rows.findIndex((row) => row.contains(document.activeElement));

  if (index === -1) {
    event.preventDefault();
    focusFirstRow(list);
  } else if (rows[index + step]) {
    event.preventDefault();
    rows[index + step]?.focus();
  }
};
