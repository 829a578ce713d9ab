/*
 * Builds the settings for terminals and registers each as an item of the terminal page of the
 * preferences. The components read injected preferences inside observers or hand them to a setting
 * component, and write them back in MobX actions, so a change made elsewhere shows up here too.
 * Small presenters and converters stand between a stored preference and the strings that a select
 * or number input works with. The items at the end tie the components to their places by order
 * number.
 */
import { computed, runInAction } from "mobx";
import { observer } from "mobx-react";
import { useEffect, useState } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { make } from "#core/container/injectable.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import {
  environmentVariableInjectionToken2,
  isWindowsInjectionToken,
} from "#core/platform/contracts.ts";
import { ostrelThemesInjectionToken } from "#settings/themes/contracts.ts";
import {
  defaultTerminalFontFamily,
  shellArgsInjectable,
  shellInjectable,
  type TerminalTheme,
  terminalCopyOnSelectInjectable,
  terminalFontFamilyInjectable,
  terminalFontSizeInjectable,
  terminalThemeDefaultConfig,
  terminalThemeInjectable,
} from "#settings/user-preferences/contracts.ts";
import { getNumericPreferencePresenterInjectable } from "#settings/user-preferences/numeric-presenter/contracts.ts";
import { terminalFontInjectionToken } from "#terminal/fonts/contracts.ts";
import { findObstacleToShellInjectable } from "#terminal/pseudo-terminals/contracts.ts";
import { useDraft } from "#ui/components/inputs/use-draft.ts";
import {
  NumberSetting,
  SelectSetting,
  SwitchBoxSetting,
} from "#ui/components/layout/box-settings.tsx";
import { Setting, TextSetting } from "#ui/components/layout/setting.tsx";
import { TextArea } from "#ui/elements/elements.ts";
import {
  getPreferencePageItemInjectable,
  getPreferenceTabInjectable,
  terminalPreferencePageItemToken,
} from "#workspace/preferences/contracts.ts";

export const terminalPreferenceTabInjectable = getPreferenceTabInjectable(
  "terminal-preference-tab",
  { id: "terminal-tab", kind: "terminal", label: "Terminal", orderNumber: 50 },
);

/**
 * `||` rather than `??` lets a variable that is set but empty fall through to the next choice. The
 * result serves as the placeholder of the shell path, so it may be a description instead of a real
 * path.
 */
export const defaultShellInjectable = make(
  "default-shell",
  (di) =>
    di.inject(environmentVariableInjectionToken2, "SHELL").get() ||
    di.inject(environmentVariableInjectionToken2, "PTYSHELL").get() ||
    (di.inject(isWindowsInjectionToken) ? "powershell.exe" : "System default shell"),
);

/**
 * The check runs on the stored path, not on each keystroke: a commit sets the preference, the
 * observer renders again with a new `path`, and that starts the effect. Clearing the input commits
 * an empty string, which brings the placeholder back.
 */
const ShellPath = observer(() => {
  const preference = useInject(shellInjectable);
  const findObstacle = useInject(findObstacleToShellInjectable);
  const path = preference.get().trim();
  // The result is kept together with the path it belongs to. `getProblem` compares the two, so an
  // obstacle found for one path is not shown beside another text.
  const [found, setFound] = useState<{ readonly path: string; readonly obstacle?: string }>();

  useEffect(() => {
    void (async () => {
      // An empty path stands for the default shell, so there is nothing to check.
      const obstacle = path ? await findObstacle(path) : undefined;
      setFound({ path, ...(obstacle && { obstacle }) });
    })();
  }, [findObstacle, path]);

  return (
    <TextSetting
      id="shell"
      title="Terminal Shell Path"
      placeholder={useInject(defaultShellInjectable)}
      value={preference.get()}
      onCommit={(typed = "") => runInAction(() => preference.set(typed))}
      getProblem={(typed) => (typed === found?.path ? found.obstacle : undefined)}
    />
  );
});

/**
 * Shared by the setting and its text area, which must have the same id to belong together.
 */
const inputIdOfArguments = "shell-args-input";

const ShellArguments = observer(() => {
  const preference = useInject(shellArgsInjectable);
  const { text, setDraft, commit } = useDraft({
    value: preference.get().join("\n"),
    // Arguments are split at line ends only, so one with spaces needs no quotes: "-c", a blank
    // line and "echo a b" give two arguments, `-c` and `echo a b`. Blank lines are dropped, but
    // the spaces around an argument are kept.
    onCommit: (draft) =>
      runInAction(() => preference.set(draft.split("\n").filter((line) => line.trim()))),
  });

  return (
    <Setting id="shell-args" title="Terminal Shell Arguments" inputId={inputIdOfArguments}>
      <TextArea
        id={inputIdOfArguments}
        rows={3}
        spellCheck={false}
        placeholder="One argument per line, e.g. -NoProfile"
        $padding="xs"
        $backgroundColor="backgroundPrimary"
        $border={{ width: "xxs", radius: "m", color: { normal: "grey25", hover: "grey20" } }}
        $color="textHighlight"
        $font={{ size: "s" }}
        $style={{ resize: "vertical" }}
        value={text}
        onChange={({ currentTarget }) => setDraft(currentTarget.value)}
        onBlur={commit}
      />
    </Setting>
  );
});

const CopyAndPaste = () => (
  <SwitchBoxSetting
    id="terminalSelection"
    title="Terminal copy & paste"
    label="Copy on select and paste on right-click"
    box={useInject(terminalCopyOnSelectInjectable)}
  />
);

/**
 * Stands in the same list of options as the ids of themes, so no theme may have this id: choosing
 * it would be taken for matching the application's theme.
 */
const ostrelTheme = "match-ostrel-theme";

/**
 * The select knows only strings, so this and `toTerminalTheme` turn the preference into an option
 * and back. They must stay inverses, or the select would show another choice than the one stored.
 */
const toOption = (theme: TerminalTheme) => (theme.matchOstrelTheme ? ostrelTheme : theme.themeId);

const toTerminalTheme = (option: string): TerminalTheme =>
  option === ostrelTheme
    ? { matchOstrelTheme: true }
    : { matchOstrelTheme: false, themeId: option };

const Theme = observer(() => {
  const preference = useInject(terminalThemeInjectable);
  // Read during rendering, so the options follow the themes as they are added or removed.
  const themes = useInject(ostrelThemesInjectionToken).get();

  return (
    <SelectSetting
      id="terminalTheme"
      title="Terminal theme"
      inputId="terminal-theme-input"
      options={[
        { value: ostrelTheme, label: "Match Ostrel Theme" },
        ...Array.from(themes.values(), ({ id, name }) => ({ value: id, label: name })),
      ]}
      value={toOption(preference.get())}
      defaultValue={toOption(terminalThemeDefaultConfig)}
      onSelect={(option) => runInAction(() => preference.set(toTerminalTheme(option)))}
    />
  );
});

/**
 * Kept apart from the component, so that the limits of 10 and 50 belong to the presenter and not
 * to the input.
 */
export const terminalFontSizePresenterInjectable = getNumericPreferencePresenterInjectable({
  id: "terminal-font-size-presenter",
  preferenceInjectable: terminalFontSizeInjectable,
  min: 10,
  max: 50,
});

const FontSize = () => (
  <NumberSetting
    title="Font size"
    inputId="terminal-font-size-input"
    presenter={useInject(terminalFontSizePresenterInjectable)}
  />
);

/** The fonts to choose from, and the chosen one. */
export const terminalFontPreferencePresenterInjectable = make(
  "terminal-font-preference-presenter",
  (di) => {
    const preference = di.inject(terminalFontFamilyInjectable);
    // A computed list of all registered fonts. `options` derives from it, so a font registered
    // later appears without the presenter being made again.
    const fonts = di.inject(computedInjectManyInjectionToken)(terminalFontInjectionToken);

    return {
      current: preference,
      options: computed(() => fonts.get().map(({ name }) => ({ value: name, label: name }))),
      // The name is both the label and the stored value, so a font that gets renamed no longer
      // matches a stored choice.
      select: (name: string) => runInAction(() => preference.set(name)),
    };
  },
);

const FontFamily = observer(() => {
  const { current, options, select } = useInject(terminalFontPreferencePresenterInjectable);

  return (
    <SelectSetting
      title="Font family"
      inputId="terminal-font-family-input"
      options={options.get()}
      value={current.get()}
      defaultValue={defaultTerminalFontFamily}
      onSelect={select}
      select={{
        // Shows each font's name in the font itself. The quotes keep names with spaces or digits
        // valid in CSS, and the variable steps in where a font can't be loaded.
        formatOptionLabel: ({ label }) => (
          <span style={{ fontFamily: `"${label}", var(--font-terminal)` }}>{label}</span>
        ),
      }}
    />
  );
});

export const terminalShellPathPreferenceItemInjectable = getPreferencePageItemInjectable(
  "terminal-shell-path-preference-item",
  terminalPreferencePageItemToken,
  { id: "terminal-shell-path", orderNumber: 10, Component: ShellPath, isForUserAlone: true },
);

/**
 * The number 15 puts the arguments between the shell path at 10 and copy and paste at 20. The gaps
 * leave room for more items without renumbering.
 */
export const terminalShellArgsPreferenceItemInjectable = getPreferencePageItemInjectable(
  "terminal-shell-args-preference-item",
  terminalPreferencePageItemToken,
  { id: "terminal-shell-args", orderNumber: 15, Component: ShellArguments, isForUserAlone: true },
);

export const copyPasteFromTerminalPreferenceItemInjectable = getPreferencePageItemInjectable(
  "copy-paste-from-terminal-preference-item",
  terminalPreferencePageItemToken,
  { id: "copy-paste-from-terminal-preference-item", orderNumber: 20, Component: CopyAndPaste },
);

export const terminalThemePreferenceItemInjectable = getPreferencePageItemInjectable(
  "terminal-theme-preference-item",
  terminalPreferencePageItemToken,
  { id: "terminal-theme", orderNumber: 30, Component: Theme },
);

export const terminalFontSizePreferenceItemInjectable = getPreferencePageItemInjectable(
  "terminal-font-size-preference-item",
  terminalPreferencePageItemToken,
  { id: "terminal-font-size-preference-item", orderNumber: 40, Component: FontSize },
);

export const terminalFontFamilyPreferenceItemInjectable = getPreferencePageItemInjectable(
  "terminal-font-family-preference-item",
  terminalPreferencePageItemToken,
  { id: "terminal-font-family-preference-item", orderNumber: 50, Component: FontFamily },
);
