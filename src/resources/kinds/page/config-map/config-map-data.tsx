/*
 * Shows each text of a config map in an editor and saves what the user changes. All entries share
 * one set of edits: typing goes into it, the entries render from it, and the Save button is
 * enabled while it holds something. When the cluster's text has moved on under an edit, a diff
 * takes the place of the plain editor. An immutable config map is shown without a Save button.
 */
import { observer } from "mobx-react";
import { useEffect, useId } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import {
  showErrorNotificationInjectionToken,
  showSuccessNotificationInjectionToken,
} from "#core/notifications/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { type ConfigMap, configMapStoreInjectionToken } from "#kube/kinds/config-map/config-map.ts";
import type { DetailsProps } from "#resources/details/items/contracts.ts";
import type { TextEdits } from "#resources/details/page/text-edits.ts";
import { useTextEdits } from "#resources/details/page/use-text-edits.ts";
import { PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import { embeddedEditorOptions } from "#ui/components/code-editor/editor-options.ts";
import { MonacoDiffEditor } from "#ui/components/code-editor/monaco-diff-editor.tsx";
import { MonacoEditor } from "#ui/components/code-editor/monaco-editor.tsx";
import { disposeOfTextModel, replaceText } from "#ui/components/code-editor/text-models.ts";
import { DrawerSubTitle } from "#ui/components/drawer/rows.tsx";
import { InParts } from "#ui/components/layout/in-parts.tsx";
import { OnceInView } from "#ui/components/layout/once-in-view.tsx";
import { Div } from "#ui/elements/elements.ts";

const languages: Readonly<Record<string, string>> = { json: "json", yaml: "yaml", yml: "yaml" };

/**
 * Goes by what follows the last dot: "app.yml" gives yaml. A name without a dot is looked up
 * whole, since lastIndexOf gives -1 and the slice then starts at 0. Case counts, so "A.YAML" is
 * plain text.
 */
const getLanguage = (name: string) =>
  languages[name.slice(name.lastIndexOf(".") + 1)] ?? "plaintext";

type EntryProps = {
  readonly name: string;
  /** What the cluster has. */
  readonly text: string;
  readonly edits: TextEdits;
  readonly readOnly: boolean;
};

const Entry = observer(({ name, text, edits, readOnly }: EntryProps) => {
  // Undefined as long as the user has not changed this entry; the cluster's text is shown then.
  const edit = edits.edited.get(name);
  // A diff may show lines of both texts, so its height is reckoned from the two together.
  const shownLines = edit?.isOvertaken ? `${text}\n${edit.text}` : text;
  // Three lines give 3 * 19 + 12 = 69 pixels. A single line gives 31, which the minimum lifts to
  // 60, and 21 lines would give 411, which is cut to 400.
  const style = { minHeight: 60, height: Math.min(shownLines.split("\n").length * 19 + 12, 400) };
  // Other config maps may have an entry of that name.
  const editorId = `config-map-data-${name}-${useId()}`;

  // Its tab may be hidden for a while, which disposes of the text, and be shown again.
  useEffect(
    () => replaceText(editorId, edits.edited.get(name)?.text ?? text),
    [edits, editorId, name, text],
  );
  // An effect of its own, so that its cleanup does not run when merely the text changes. In the
  // effect above it would dispose of the model on each such change.
  useEffect(() => () => disposeOfTextModel(editorId), [editorId]);

  const editorProps = {
    id: editorId,
    language: getLanguage(name),
    options: embeddedEditorOptions,
    style,
    onChange: (typed: string) => edits.type(name, typed),
  };

  return (
    <Div $padding={{ horizontal: "s", bottom: "xs" }}>
      <DrawerSubTitle $padding={{ vertical: "xs" }}>{name}</DrawerSubTitle>
      <Div
        $border={{ width: "xxs", color: "grey60", radius: "s" }}
        $style={{ resize: "vertical", overflow: "hidden" }}
      >
        <OnceInView style={style}>
          {edit?.isOvertaken ? (
            <MonacoDiffEditor {...editorProps} original={text} modified={edit.text} />
          ) : (
            <MonacoEditor {...editorProps} value={edit?.text ?? text} readOnly={readOnly} />
          )}
        </OnceInView>
      </Div>
    </Div>
  );
});

/** The texts of a config map, which can be changed in place. */
export const ConfigMapData = observer((props: DetailsProps<ConfigMap>) => {
  const { object, clusterId } = props;
  const store = useInject(configMapStoreInjectionToken, { clusterId });
  const showSuccess = useInject(showSuccessNotificationInjectionToken);
  const showError = useInject(showErrorNotificationInjectionToken);
  // The edits and save belong together: save sends what the entries below have put into the edits.
  const { edits, save } = useTextEdits(store, props);
  // Both fields may be absent from a config map, and one without data still has to render.
  const { data = {}, immutable = false } = object;
  // Others may have removed what the user works on.
  const names = new Set([...Object.keys(data), ...edits.edited.keys()]);

  const saveAndTell = async () => {
    // What became of the last try takes the place of what became of the one before.
    const id = `save ${clusterId} ${object.selfLink}`;

    try {
      // Awaited, so that success is told only after the save is done and a rejection ends up in
      // the catch instead of going unhandled.
      await save();
      showSuccess(
        <>
          ConfigMap <b>{object.getName()}</b> successfully updated.
        </>,
        { id },
      );
    } catch (error) {
      showError(`Failed to save config map: ${formatUnknownError(error)}`, { id, clusterId });
    }
  };

  // The names of the cluster come first, followed by edited ones that it no longer has. Those have
  // no text in data, so an empty one stands in.
  return (
    <>
      <InParts items={[...names]}>
        {(name) => (
          <Entry
            key={name}
            name={name}
            text={data[name] ?? ""}
            edits={edits}
            readOnly={immutable}
          />
        )}
      </InParts>
      {!immutable && (
        <Div $padding={{ horizontal: "s", vertical: "xs" }}>
          <PrimaryButton $enabled={edits.edited.size > 0} $onClick={saveAndTell}>
            Save
          </PrimaryButton>
        </Div>
      )}
    </>
  );
});
