/*
 * Lays out a whole tab for editing: a toolbar, then what the caller adds, then either the text
 * editor or a comparison of two texts. Toolbar and editor share one ref and one save function, so
 * the button and the shortcut run the same guarded save wherever the focus is. The text is not
 * kept here: it comes in as `value`, and changes go straight to `onChange`.
 */
import { useRef, useState } from "react";
import { getInjectableComponent } from "#core/container/components/injectable-component.tsx";
import type { EditorHandle } from "#ui/components/code-editor/contracts.ts";
import { SaveIcon, SplitScreenIcon } from "#ui/components/icons/named-icons.tsx";
import { KeyboardMouseShortcutScope } from "#ui/components/shortcuts/scope.tsx";
import {
  Toolbar,
  ToolbarDivider,
  ToolbarItems,
  ToolbarResizableSeparator,
} from "#ui/components/toolbar/toolbar.tsx";
import { ToolbarButton, ToolbarToggleButton } from "#ui/components/toolbar/toolbar-buttons.tsx";
import { Div } from "#ui/elements/elements.ts";
import {
  DiffEditorPanel,
  EditorPanel,
  EditorSearchButton,
  EditorStatus,
  EditorTab,
  type EditorTabProps,
  savingScope,
} from "../contracts.ts";

export const editorTabInjectable = getInjectableComponent<EditorTabProps>({
  id: "editor-tab",
  injectionToken: EditorTab,
  Component: ({
    tab,
    value,
    onChange,
    onError,
    error,
    save,
    canSave = !error,
    savingMessage,
    comparison,
    saveActions,
    choices,
    children,
  }) => {
    const editor = useRef<EditorHandle>(null);
    const [isSaving, setIsSaving] = useState(false);
    const [isCompared, setIsCompared] = useState(false);
    // By default an error blocks saving. A caller that passes `canSave` decides alone, even while
    // there is an error.
    const isEnabled = canSave && !isSaving;

    const saveOnce = async () => {
      // The shortcut does not pass through the button's `$enabled`, so the condition has to be
      // tested here as well.
      if (isEnabled) {
        setIsSaving(true);
        // A failed save also enables the button again. The rejection is not swallowed, but goes on
        // to the caller of `saveOnce`.
        await save().finally(() => setIsSaving(false));
      }
    };

    const editorProps = { tabId: tab.tabId, ref: editor, onChange, onError, onSave: saveOnce };

    // While `value` is undefined, toolbar and children stand without an editor. An empty string is
    // a text, and gets one.
    return (
      <Div $flex={{ direction: "vertical" }} $height="full">
        <KeyboardMouseShortcutScope id={savingScope} data={saveOnce}>
          <Toolbar>
            <ToolbarItems>
              <ToolbarButton
                Icon={SaveIcon}
                $tooltip="Save"
                aria-label="Save"
                $enabled={isEnabled}
                $onClick={saveOnce}
              />
              {saveActions}
              <ToolbarDivider />
              <EditorSearchButton monacoEditorRef={editor} />
              {comparison && (
                <ToolbarToggleButton
                  Icon={SplitScreenIcon}
                  active={isCompared}
                  $tooltip={comparison.label}
                  aria-label={comparison.label}
                  $onClick={() => setIsCompared(!isCompared)}
                />
              )}
              <EditorStatus waiting={isSaving} submittingMessage={savingMessage} error={error} />
              <ToolbarResizableSeparator />
              {choices}
            </ToolbarItems>
          </Toolbar>
        </KeyboardMouseShortcutScope>
        {children}
        {value !== undefined &&
          (comparison && isCompared ? (
            <DiffEditorPanel {...editorProps} original={comparison.original} modified={value} />
          ) : (
            <EditorPanel {...editorProps} dockId={tab.dockId} value={value} />
          ))}
      </Div>
    );
  },
});
