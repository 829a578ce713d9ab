/*
 * Lets the user read, edit and save a release's values, with the model holding all state. Typing
 * goes to the model, which keeps a draft, and text that the model changes by itself is written
 * back into the editor. After a clash with changes made elsewhere, a diff editor takes the place
 * of the plain one.
 */
import { observer } from "mobx-react";
import { useEffect } from "react";
import { PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import { embeddedEditorOptions } from "#ui/components/code-editor/editor-options.ts";
import { MonacoDiffEditor } from "#ui/components/code-editor/monaco-diff-editor.tsx";
import { MonacoEditor } from "#ui/components/code-editor/monaco-editor.tsx";
import { disposeOfTextModel, replaceText } from "#ui/components/code-editor/text-models.ts";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import { LabelledCheckbox } from "#ui/components/inputs/labelled-checkbox.tsx";
import { Div } from "#ui/elements/elements.ts";
import type { ReleaseDetailsModel } from "./release-details-model.tsx";

/** The values that a release was given, which can be changed in place. */
export const ReleaseValues = observer(({ model }: { readonly model: ReleaseDetailsModel }) => {
  const { configuration, onlyUserSuppliedValuesAreShown } = model;
  const editorId = `helm-release-values-${model.id}`;
  const text = configuration.nonSavedValue.get();
  const isLoading = configuration.isLoading.get();
  const isSaving = configuration.isSaving.get();

  const overtakenBy = configuration.overtakenBy.get();
  // Both editors share the id, and with it the text that the effects below address.
  const editorProps = {
    id: editorId,
    options: embeddedEditorOptions,
    style: { height: 300, minHeight: 60 },
    onChange: configuration.onChange,
  };

  // Picks up the draft as it is on mounting, since the model outlives this component.
  useEffect(model.followDraft, [model]);
  // Brings in text that did not come from typing, such as loaded or merged values.
  useEffect(() => replaceText(editorId, text), [editorId, text]);
  // An effect of its own, so that a change of text does not dispose of the editor's text;
  // unmounting or another id does.
  useEffect(() => () => disposeOfTextModel(editorId), [editorId]);

  // The checkbox is locked while loading or saving, because switching it drops unsaved changes and
  // alters which values a save would send.
  return (
    <Div $flex={{ direction: "vertical", gap: "xs" }} $padding="s">
      <LabelledCheckbox
        label="User-supplied values only"
        checked={onlyUserSuppliedValuesAreShown.value.get()}
        $disabled={isLoading || isSaving}
        $onClick={onlyUserSuppliedValuesAreShown.toggle}
      />
      <Div
        $border={{ width: "xxs", color: "grey60", radius: "s" }}
        $style={{ resize: "vertical", overflow: "hidden" }}
      >
        {overtakenBy === undefined ? (
          <MonacoEditor {...editorProps} value={text} readOnly={isSaving} />
        ) : (
          <MonacoDiffEditor {...editorProps} original={overtakenBy} modified={text} />
        )}
      </Div>
      <Div $flex={{ verticalAlign: "center", gap: "s" }}>
        <PrimaryButton $enabled={!isLoading && !isSaving} $onClick={configuration.save}>
          Save
        </PrimaryButton>
        {isLoading && <Spinner $size="s" />}
      </Div>
    </Div>
  );
});
