import { describe, expect, it } from "vitest";
import { createContainer } from "#core/container/container.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { ostrelThemesInjectionToken, type Theme } from "./contracts.ts";
import { themeFeature } from "./feature.ts";

const di = createContainer("themes");
registerFeature(di, themeFeature);
const themes = [...di.inject(ostrelThemesInjectionToken).get().values()];

const getLuminance = (color: string) => {
  const [red = 0, green = 0, blue = 0] = [1, 3, 5].map((start) => {
    const share = Number.parseInt(color.slice(start, start + 2), 16) / 255;

    return share <= 0.04045 ? share / 12.92 : ((share + 0.055) / 1.055) ** 2.4;
  });

  return 0.2126 * red + 0.7152 * green + 0.0722 * blue;
};

const getContrast = (...colors: readonly [string, string]) => {
  const [darker = 0, lighter = 0] = colors.map(getLuminance).toSorted((one, other) => one - other);

  return (lighter + 0.05) / (darker + 0.05);
};

/** What is seen of a see-through colour, such as "rgba(76, 175, 80, 0.10)", on another one. */
const layOver = (background: string, color: string) => {
  const [red = 0, green = 0, blue = 0, alpha = 1] = (color.match(/[\d.]+/g) ?? []).map(Number);
  const mixed = [red, green, blue].map((part, index) => {
    const below = Number.parseInt(background.slice(1 + 2 * index, 3 + 2 * index), 16);

    return Math.round(part * alpha + below * (1 - alpha));
  });

  return `#${mixed.map((part) => part.toString(16).padStart(2, "0")).join("")}`;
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
    expect(getContrast(colors[text], colors[background])).toBeGreaterThan(4.5);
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
    expect(getContrast(colors[text], colors.mainBackground)).toBeGreaterThan(4.5);
    expect(getContrast(colors[text], colors.contentColor)).toBeGreaterThan(4.5);
  });

  it.each(["success", "warning", "critical"] as const)("has readable badges: %s", (text) => {
    for (const background of [colors.mainBackground, colors.contentColor]) {
      const badge = layOver(background, colors[`${text}Tint`]);
      expect(getContrast(colors[text], badge)).toBeGreaterThan(4.5);
    }
  });

  it.each([
    "buttonDefaultBackground",
    "buttonPrimaryBackground",
    "buttonAccentBackground",
    "colorSoftError",
  ] as const)("has readable white text on %s", (background) => {
    expect(getContrast("#ffffff", colors[background])).toBeGreaterThan(4.5);
  });

  it("has fields that can be made out", () => {
    expect(getContrast(colors.inputControlBorder, colors.inputControlBackground)).toBeGreaterThan(
      3,
    );
  });

  it("shows where the focus is on every background", () => {
    for (const background of ["mainBackground", "contentColor", "borderFaintColor"] as const) {
      expect(getContrast(colors.colorInfo, colors[background])).toBeGreaterThan(3);
    }
  });
});
