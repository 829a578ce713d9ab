/*
 * Measures whether the colours of each theme can be told apart. The themes come from a container
 * that holds the theme feature alone, so one that is declared there is tested without a change
 * here. Text needs a contrast above 4.5 to what it stands on; the borders of fields and the focus
 * line need one above 3.
 */
import { describe, expect, it } from "vitest";
import { createContainer } from "#core/container/container.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { getContrast } from "#testing/contrast.ts";
import { ostrelThemesInjectionToken, type Theme } from "./contracts.ts";
import { themeFeature } from "./feature.ts";

const di = createContainer("themes");
registerFeature(di, themeFeature);
/**
 * Read while the file loads, because `describe.each` needs its list before any test runs.
 */
const themes = [...di.inject(ostrelThemesInjectionToken).get().values()];

/** "#ff8000" as its red, green and blue. */
const toNumbers = (color: string) =>
  [1, 3, 5].map((start) => Number.parseInt(color.slice(start, start + 2), 16));

/**
 * Both colours must have six digits. "#ff8000" gives 255, 128 and 0, but "#fff" would give 255, 15
 * and NaN.
 */
const getContrastOf = (one: string, other: string) => getContrast(toNumbers(one), toNumbers(other));

describe.each(themes)("the theme $name", ({ colors }: Theme) => {
  // The text comes first, then its background. `as const` keeps the names literal, so that they
  // can index `colors` with their types checked.
  it.each([
    ["textColorPrimary", "mainBackground"],
    ["textColorPrimary", "contentColor"],
    ["textColorPrimary", "inputOptionHoverColor"],
    ["textColorPrimary", "menuActiveBackground"],
    ["textColorSecondary", "mainBackground"],
    ["textColorSecondary", "contentColor"],
    ["textColorAccent", "inputOptionSelectedColor"],
    ["settingsColor", "settingsBackground"],
    ["sidebarActiveColor", "sidebarItemHoverBackground"],
    ["tableSelectedRowColor", "tableBgcSelected"],
    ["modalHeaderTextColor", "modalHeaderBg"],
    ["modalSubtleHeaderColor", "modalHeaderBg"],
    ["modalTextColor", "modalContentBg"],
    ["helmDescriptionPreColor", "helmDescriptionPreBackground"],
    ["logsForeground", "logsBackground"],
  ] as const)("has readable text: %s on %s", (text, background) => {
    expect(getContrastOf(colors[text], colors[background])).toBeGreaterThan(4.5);
  });

  it("has readable white text on buttons", () => {
    expect(getContrastOf("#ffffff", colors.buttonDefaultBackground)).toBeGreaterThan(4.5);
  });

  it("has fields that can be made out", () => {
    expect(getContrastOf(colors.inputControlBorder, colors.inputControlBackground)).toBeGreaterThan(
      3,
    );
  });

  it("shows where the focus is on every background", () => {
    // `borderFaintColor` is `grey70`, which hovered and selected items have as their background.
    for (const background of ["mainBackground", "contentColor", "borderFaintColor"] as const) {
      expect(getContrastOf(colors.colorInfo, colors[background])).toBeGreaterThan(3);
    }
  });
});
