/*
 * Builds the Editor page of the preferences: its tab and the blocks from the minimap down to the
 * font family. Choices and text are written to their preference boxes in a MobX action, while tab
 * size and font size go through presenters that stand between the field and the box and are told
 * the limits. The blocks and the tab meet by the kind "editor", which the token and the tab both
 * carry.
 */
import { capitalize } from "es-toolkit";
import { runInAction } from "mobx";
import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import {
  defaultEditorFontFamily,
  defaultEditorLineNumber,
  defaultEditorMinimapSide,
  editorFontFamilyInjectable,
  editorFontSizeInjectable,
  editorLineNumbers,
  editorLineNumbersInjectable,
  editorMinimapEnabledInjectable,
  editorMinimapSide,
  editorMinimapSideInjectable,
  editorTabSizeInjectable,
} from "#settings/user-preferences/contracts.ts";
import { getNumericPreferencePresenterInjectable } from "#settings/user-preferences/numeric-presenter/contracts.ts";
import { Switch } from "#ui/components/controls/switch.tsx";
import { NumberSetting, SelectSetting } from "#ui/components/layout/box-settings.tsx";
import { Setting, TextSetting } from "#ui/components/layout/setting.tsx";
import { Select } from "#ui/components/select/select.tsx";
import { Div, Label } from "#ui/elements/elements.ts";
import {
  editorPreferencePageItemToken,
  getPreferencePageItemInjectable,
  getPreferenceTabInjectable,
} from "#workspace/preferences/contracts.ts";

export const editorPreferenceTabInjectable = getPreferenceTabInjectable("editor-preference-tab", {
  id: "editor-tab",
  kind: "editor",
  label: "Editor",
  orderNumber: 40,
});

/**
 * Asks for whole numbers from 1 up, as a tab without width would make indentation invisible. No
 * upper limit is given.
 */
export const tabSizePresenterInjectable = getNumericPreferencePresenterInjectable({
  id: "tab-size-presenter",
  preferenceInjectable: editorTabSizeInjectable,
  min: 1,
  round: true,
});

/**
 * Asks for at least 10 but not for rounding, so these options don't rule out a size such as 12.5.
 */
export const editorFontSizePresenterInjectable = getNumericPreferencePresenterInjectable({
  id: "editor-font-size-presenter",
  preferenceInjectable: editorFontSizeInjectable,
  min: 10,
});

/**
 * Two preferences share this block, so it is put together from `Setting`, `Switch` and `Select`
 * instead of a ready-made setting for one box. The switch gets the box itself, the select the
 * plain value, which is read while rendering so that `observer` follows it.
 */
const Minimap = observer(() => {
  const isEnabled = useInject(editorMinimapEnabledInjectable);
  const side = useInject(editorMinimapSideInjectable);

  // The select may report a change without an option. `option?.value` is then `undefined`, and the
  // default side is stored, so the box keeps a valid side. The position can be chosen while the
  // minimap is off too, as the two boxes are written independently.
  return (
    <Setting title="Minimap">
      <Div $flex={{ verticalAlign: "center", horizontalAlign: "space-between", gap: "l" }}>
        <Switch
          checked={isEnabled}
          onChange={(checked) => runInAction(() => isEnabled.set(checked))}
        >
          Show minimap
        </Switch>
        <Div $flex={{ verticalAlign: "center", gap: "s" }}>
          <Label htmlFor="minimap-input" $font={{ bold: true }} $color="textHighlight">
            Position
          </Label>
          <Select
            id="minimap-input"
            options={editorMinimapSide}
            value={side.get()}
            onChange={(option) =>
              runInAction(() => side.set(option?.value ?? defaultEditorMinimapSide))
            }
          />
        </Div>
      </Div>
    </Setting>
  );
});

/**
 * Labels are derived from the values: one such as "relative" is shown as "Relative", while the box
 * keeps the lower-case form. A value added to `editorLineNumbers` thus appears here without
 * further work.
 */
const LineNumbers = observer(() => {
  const preference = useInject(editorLineNumbersInjectable);

  return (
    <SelectSetting
      title="Line numbers"
      inputId="editor-line-numbers-input"
      options={editorLineNumbers.map((value) => ({ value, label: capitalize(value) }))}
      value={preference.get()}
      defaultValue={defaultEditorLineNumber}
      onSelect={(value) => runInAction(() => preference.set(value))}
    />
  );
});

/**
 * Reads no observable itself and so needs no `observer`: the presenter is passed on whole, and
 * `NumberSetting` works with it.
 */
const TabSize = () => (
  <NumberSetting
    title="Tab size"
    inputId="editor-tab-size-input"
    presenter={useInject(tabSizePresenterInjectable)}
  />
);

const FontSize = () => (
  <NumberSetting
    title="Font size"
    inputId="editor-font-size-input"
    presenter={useInject(editorFontSizePresenterInjectable)}
  />
);

const FontFamily = observer(() => {
  const preference = useInject(editorFontFamilyInjectable);

  // A default parameter steps in for `undefined` alone. The way back to the default therefore
  // depends on `TextSetting` reporting an emptied field as `undefined`; an empty string would be
  // stored as the family.
  return (
    <TextSetting
      title="Font family"
      placeholder={defaultEditorFontFamily}
      value={preference.get()}
      // Whoever empties the field wants the default back.
      onCommit={(family = defaultEditorFontFamily) => runInAction(() => preference.set(family))}
    />
  );
});

/**
 * The blocks of this page are numbered in steps of 10, which leaves room for a block of another
 * feature between two of them.
 */
export const minimapPreferenceItemInjectable = getPreferencePageItemInjectable(
  "minimap-preference-item",
  editorPreferencePageItemToken,
  { id: "minimap", orderNumber: 10, Component: Minimap },
);

export const lineNumbersPreferenceItemInjectable = getPreferencePageItemInjectable(
  "line-numbers-preference-item",
  editorPreferencePageItemToken,
  { id: "line-numbers", orderNumber: 20, Component: LineNumbers },
);

export const tabSizePreferenceItemInjectable = getPreferencePageItemInjectable(
  "tab-size-preference-item",
  editorPreferencePageItemToken,
  { id: "tab-size", orderNumber: 30, Component: TabSize },
);

export const editorFontSizePreferenceItemInjectable = getPreferencePageItemInjectable(
  "editor-font-size-preference-item",
  editorPreferencePageItemToken,
  { id: "editor-font-size", orderNumber: 40, Component: FontSize },
);

export const editorFontFamilyPreferenceItemInjectable = getPreferencePageItemInjectable(
  "editor-font-family-preference-item",
  editorPreferencePageItemToken,
  { id: "editor-font-family", orderNumber: 50, Component: FontFamily },
);
