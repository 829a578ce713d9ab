import { describe, expect, it } from "vitest";
import { createContainer } from "#core/container/container.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { getContrast } from "#testing/contrast.ts";
import { ostrelThemesInjectionToken, type Theme } from "./contracts.ts";
import { themeFeature } from "./feature.ts";

const di = createContainer("themes");
registerFeature(di, themeFeature);
const themes = [...di.inject(ostrelThemesInjectionToken).get().values()];

/** "#ff8000" as its red, green and blue. */
const toNumbers = (color: string) =>
  [1, 3, 5].map((start) => Number.parseInt(color.slice(start, start + 2), 16));

const getContrastOf = (one: string, other: string) => getContrast(toNumbers(one), toNumbers(other));

/** What is seen of a see-through colour, such as "rgba(76, 175, 80, 0.10)", on another one. */
const layOver = (below: readonly number[], color: string) => {
  const [red = 0, green = 0, blue = 0, alpha = 1] = (color.match(/[\d.]+/g) ?? []).map(Number);

  return [red, green, blue].map((part, index) => part * alpha + (below[index] ?? 0) * (1 - alpha));
};

describe.each(themes)("the theme $name", ({ colors }: Theme) => {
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

  it.each([
    "grey25",
    "primary",
    "success",
    "notice",
    "warning",
    "critical",
    "code",
    "linkColor",
    "linkHoverColor",
    "colorSuccess",
    "colorOk",
    "colorInfo",
    "colorError",
    "colorWarning",
    "colorTerminated",
  ] as const)("has readable text in the colour %s", (text) => {
    expect(getContrastOf(colors[text], colors.mainBackground)).toBeGreaterThan(4.5);
    expect(getContrastOf(colors[text], colors.contentColor)).toBeGreaterThan(4.5);
  });

  it.each(["success", "warning", "critical"] as const)("has readable badges: %s", (text) => {
    for (const background of [colors.mainBackground, colors.contentColor]) {
      const badge = layOver(toNumbers(background), colors[`${text}Tint`]);
      expect(getContrast(toNumbers(colors[text]), badge)).toBeGreaterThan(4.5);
    }
  });

  it.each([
    "buttonDefaultBackground",
    "buttonPrimaryBackground",
    "buttonAccentBackground",
    "colorSoftError",
  ] as const)("has readable white text on %s", (background) => {
    expect(getContrastOf("#ffffff", colors[background])).toBeGreaterThan(4.5);
  });

  it("has fields that can be made out", () => {
    expect(getContrastOf(colors.inputControlBorder, colors.inputControlBackground)).toBeGreaterThan(
      3,
    );
  });

  it("shows where the focus is on every background", () => {
    for (const background of ["mainBackground", "contentColor", "borderFaintColor"] as const) {
      expect(getContrastOf(colors.colorInfo, colors[background])).toBeGreaterThan(3);
    }
  });
});
