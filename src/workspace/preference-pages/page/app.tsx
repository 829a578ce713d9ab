/*
 * Builds the App page of the preferences: its tab and the blocks for theme, start-up and time
 * zone. The blocks find their preference box with `useInject` and either write to it in a MobX
 * action or hand it to a ready-made switch. They reach the page through
 * `applicationPreferencePageItemToken`, made for the kind "app", which has to equal the `kind` of
 * the tab.
 */
import { uniq } from "es-toolkit";
import { runInAction } from "mobx";
import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import { currentTimezoneInjectable } from "#core/platform/contracts.ts";
import { ostrelThemesInjectionToken } from "#settings/themes/contracts.ts";
import {
  type ColorTheme,
  colorThemeDefaultConfig,
  colorThemeInjectable,
  localeTimezoneInjectable,
  openAtLoginInjectable,
} from "#settings/user-preferences/contracts.ts";
import { SelectSetting, SwitchBoxSetting } from "#ui/components/layout/box-settings.tsx";
import {
  applicationPreferencePageItemToken,
  getPreferencePageItemInjectable,
  getPreferenceTabInjectable,
} from "#workspace/preferences/contracts.ts";

export const applicationPreferenceTabInjectable = getPreferenceTabInjectable(
  "application-preference-tab",
  { id: "application-tab", kind: "app", label: "App", orderNumber: 10 },
);

/**
 * Shares one list of options with the ids of the themes, so no theme may have this id:
 * `toColorTheme` would take it for the wish to follow the computer.
 */
const systemTheme = "sync-with-computer";

const toOption = (theme: ColorTheme) =>
  theme.matchSystemTheme ? systemTheme : theme.ostrelThemeId;

/**
 * Undoes `toOption`: a theme with the id "dark" becomes the option "dark" and comes back as `{
 * matchSystemTheme: false, ostrelThemeId: "dark" }`.
 */
const toColorTheme = (option: string): ColorTheme =>
  option === systemTheme
    ? { matchSystemTheme: true }
    : { matchSystemTheme: false, ostrelThemeId: option };

const Theme = observer(() => {
  const preference = useInject(colorThemeInjectable);
  const themes = useInject(ostrelThemesInjectionToken).get();

  return (
    <SelectSetting
      id="appearance"
      title="Theme"
      inputId="theme-input"
      options={[
        { value: systemTheme, label: "Sync with computer" },
        ...Array.from(themes.values(), ({ id, name }) => ({ value: id, label: name })),
      ]}
      value={toOption(preference.get())}
      defaultValue={toOption(colorThemeDefaultConfig)}
      onSelect={(option) => runInAction(() => preference.set(toColorTheme(option)))}
    />
  );
});

const StartUp = () => (
  <SwitchBoxSetting
    id="other"
    title="Start-up"
    label="Automatically start Ostrel on login"
    box={useInject(openAtLoginInjectable)}
  />
);

const TimeZone = observer(() => {
  const preference = useInject(localeTimezoneInjectable);
  const ownTimeZone = useInject(currentTimezoneInjectable);
  const current = preference.get();

  // The user's own zone and the chosen one are added by hand, as a value missing from the options
  // could not be shown as selected. `uniq` then drops the doubles: with "UTC" as both own and
  // current zone, the list still has it once.
  return (
    <SelectSetting
      id="locale"
      title="Locale Timezone"
      inputId="timezone-input"
      // Browsers know more names than they list.
      options={uniq([ownTimeZone, current, "UTC", ...Intl.supportedValuesOf("timeZone")])
        .toSorted()
        .map((name) => ({ value: name, label: name }))}
      value={current}
      defaultValue={ownTimeZone}
      onSelect={(name) => runInAction(() => preference.set(name))}
    />
  );
});

export const themePreferenceItemInjectable = getPreferencePageItemInjectable(
  "theme-preference-item",
  applicationPreferencePageItemToken,
  { id: "theme", orderNumber: 10, Component: Theme },
);

/**
 * The 20 between this block and the theme is taken by the cluster colours, which another feature
 * adds to the same page.
 */
export const startUpPreferenceItemInjectable = getPreferencePageItemInjectable(
  "start-up-preference-item",
  applicationPreferencePageItemToken,
  { id: "start-up", orderNumber: 30, Component: StartUp },
);

export const timezonePreferenceItemInjectable = getPreferencePageItemInjectable(
  "timezone-preference-item",
  applicationPreferencePageItemToken,
  { id: "timezone", orderNumber: 60, Component: TimeZone },
);
