/**
 * The colours that a theme is painted with. The greys run from the background to the strongest text, in light
 * themes too.
 */
export type Palette = {
  /**
   * The window, the layout, settings, tooltips and the heads of dialogs take it. As
   * `mainBackground` it is also kept in a cookie, for the page to begin with at the next start.
   */
  readonly grey100: string;
  /**
   * Surfaces such as the sidebar, the dock, table headers and fields. It has to be "#" and six
   * digits, because `getThemeColors` appends two more for the opacity: "#202020" becomes
   * "#202020d8", and d8 is 216 of 255, about 85 %.
   */
  readonly grey80: string;
  /**
   * Marks hovered and selected items, and draws faint borders. Text in `grey20` and `grey10` has
   * to stay readable on it.
   */
  readonly grey70: string;
  /**
   * Borders and dividing lines, but also the background of a selected option, where text in
   * `grey10` needs a contrast above 4.5.
   */
  readonly grey60: string;
  readonly grey40: string;
  /**
   * Disabled buttons, and parts of pie charts without a colour of their own.
   */
  readonly grey30: string;
  /**
   * Placeholders in fields are derived from it through `getReadableText`. Column resizers take it
   * unchanged.
   */
  readonly grey25: string;
  /**
   * Ordinary text. It needs a contrast above 4.5 to `grey100`, `grey80` and `grey70` alike, so
   * moving one of those may call for moving this one.
   */
  readonly grey20: string;
  /**
   * Text that is active, selected or a heading. The number is a place on the scale and not a
   * lightness, so in a light theme this is a dark colour.
   */
  readonly grey10: string;
  /**
   * One value for links, primary buttons, and the spinner and accents of dialogs: a change shows
   * in all of them.
   */
  readonly primary: string;
  /**
   * `colorSuccess` isn't derived from it, but given apart in `OwnColors`.
   */
  readonly success: string;
  readonly notice: string;
  /**
   * Becomes `colorWarning`. `warningTint` is a fixed colour and doesn't follow a change.
   */
  readonly warning: string;
  /**
   * Becomes `colorError`, while `criticalTint` stays as it is.
   */
  readonly critical: string;
  readonly code: string;
};

/** What the palette has no colour for that serves light and dark themes alike. */
type OwnColors = {
  /**
   * Labels and other quieter text, which still needs a contrast above 4.5 to `grey100` and
   * `grey80`.
   */
  readonly textColorSecondary: string;
  readonly textColorDimmed: string;
  /** White text stands on it. */
  readonly buttonDefaultBackground: string;
  readonly buttonLightBackground: string;
  /**
   * A field is recognised by this line, so its contrast to the field's background, `grey80`, has
   * to be above 3.
   */
  readonly inputControlBorder: string;
  readonly colorSuccess: string;
  readonly colorOk: string;
  /**
   * Also draws the outline of the focused element, and therefore needs a contrast above 3 to
   * `grey100`, `grey80` and `grey70`.
   */
  readonly colorInfo: string;
  readonly colorVague: string;
  readonly colorTerminated: string;
  readonly itemListBackground: string;
  /** Of the row below the pointer. */
  readonly tableBgcStripe: string;
  /**
   * Logs have a pair of colours of their own. Change it together with `logsForeground`, as the
   * contrast between the two must stay above 4.5.
   */
  readonly logsBackground: string;
  readonly logsForeground: string;
  /**
   * The thumb is painted inside a transparent border of 5px, so of a bar 16px wide it fills 6px.
   */
  readonly scrollBarColor: string;
  readonly scrollBarHoverColor: string;
};

/** All colours of a theme: those of its palette, and for each role in the user interface the one that it takes. */
export const getThemeColors = (palette: Palette, own: OwnColors) => ({
  ...palette,
  ...own,
  grey80Alpha85: `${palette.grey80}d8`,
  successTint: "rgba(76, 175, 80, 0.10)",
  warningTint: "rgba(255, 152, 0, 0.10)",
  criticalTint: "rgba(206, 57, 51, 0.10)",

  blue: palette.primary,
  magenta: "#b565c9",
  golden: "#e0b040",
  halfGray: "#80868c80",

  textColorPrimary: palette.grey20,
  textColorTertiary: palette.grey20,
  textColorAccent: palette.grey10,
  linkColor: palette.primary,
  linkHoverColor: "#55a6e2",

  colorError: palette.critical,
  colorWarning: palette.warning,

  mainBackground: palette.grey100,
  backgroundPrimary: palette.grey80,
  backgroundSecondary: palette.grey100,
  contentColor: palette.grey80,
  canvasBackground: palette.grey100,
  boxShadow: "#00000040",

  borderColor: palette.grey60,
  borderFaintColor: palette.grey70,
  hrColor: palette.grey60,
  columnResizerColor: palette.grey25,

  layoutBackground: palette.grey100,
  layoutBorderColor: palette.grey60,
  layoutTabsBackground: palette.grey80,
  layoutTabsActiveColor: palette.grey10,
  layoutTabsLineColor: palette.grey60,

  sidebarBackground: palette.grey80,
  sidebarLogoBackground: palette.grey80,
  sidebarActiveColor: palette.grey10,
  sidebarSubmenuActiveColor: palette.grey10,
  sidebarItemHoverBackground: palette.grey70,

  clusterMenuBackground: palette.grey80,
  clusterMenuBorderColor: palette.grey60,
  clusterMenuCellBackground: palette.grey70,
  clusterMenuCellOutline: palette.grey25,
  clusterSettingsBackground: palette.grey100,
  addClusterIconColor: palette.grey20,

  dockHeadBackground: palette.grey80,
  dockInfoBackground: palette.grey70,
  logRowHoverBackground: "#80868c33",

  itemListToolbarBackground: palette.grey80,
  filterAreaBackground: palette.grey80,
  tableBgcSelected: palette.grey70,
  tableHeaderBackground: palette.grey80,
  tableSelectedRowColor: palette.grey10,

  badgeBackgroundColor: "#ffba44",
  iconActiveColor: palette.grey10,
  iconActiveBackground: palette.grey60,
  buttonDisabledBackground: palette.grey30,

  buttonPrimaryBackground: palette.primary,
  buttonAccentBackground: "#e85555",
  colorSoftError: "#e85555",

  inputOptionHoverColor: palette.grey70,
  inputOptionSelectedColor: palette.grey60,
  inputControlBackground: palette.grey80,
  inputControlHoverBorder: palette.grey20,
  radioActiveBackground: palette.grey70,
  menuActiveBackground: palette.grey70,
  menuSelectedOptionBgc: palette.grey70,
  lineProgressBackground: palette.grey60,
  tooltipBackground: palette.grey100,

  settingsBackground: palette.grey100,
  settingsColor: palette.grey20,
  navSelectedBackground: palette.grey70,
  navHoverColor: palette.grey10,

  modalOverlay: "#000000b3",
  modalHeaderBg: palette.grey100,
  modalHeaderTextColor: palette.grey10,
  modalSubtleHeaderColor: palette.grey20,
  modalCloseButtonColor: palette.grey20,
  modalDividerColor: palette.grey60,
  modalContentBg: palette.grey80,
  modalTextColor: palette.grey20,
  modalFooterBg: palette.grey100,
  modalSpinnerColor: palette.primary,
  modalAccentColor: palette.primary,
  modalHighlightColor: palette.grey70,

  chartLiveBarBackground: "#80868c33",
  chartStripesColor: "#80868c1a",
  chartCapacityColor: palette.grey20,
  pieChartDefaultColor: palette.grey30,

  // Logos of charts are made for white.
  helmLogoBackground: "#ffffff",
  helmStableRepo: palette.primary,
  helmIncubatorRepo: palette.warning,
  helmDescriptionHr: palette.grey60,
  helmDescriptionBlockquoteColor: palette.grey20,
  helmDescriptionBlockquoteBorder: palette.grey60,
  helmDescriptionBlockquoteBackground: palette.grey80,
  helmDescriptionHeaders: palette.grey10,
  helmDescriptionH6: palette.grey20,
  helmDescriptionTdBorder: palette.grey60,
  helmDescriptionTrBackground: palette.grey80,
  helmDescriptionCodeBackground: palette.grey70,
  helmDescriptionPreBackground: palette.grey70,
  helmDescriptionPreColor: palette.grey10,
});

/** Every colour is the custom property of its name: `var(--textColorPrimary)`. */
export type ColorName = keyof ReturnType<typeof getThemeColors>;
