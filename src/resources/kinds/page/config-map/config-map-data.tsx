import { autorun } from "mobx";
import { observer } from "mobx-react";
import { useEffect, useId, useState } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import {
  showErrorNotificationInjectionToken,
  showSuccessNotificationInjectionToken,
} from "#core/notifications/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { type ConfigMap, configMapStoreInjectionToken } from "#kube/kinds/config-map/config-map.ts";
import type { DetailsProps } from "#resources/details/items/contracts.ts";
import { getUnsavedTexts } from "#resources/details/page/unsaved-texts.ts";
import { PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import { embeddedEditorOptions } from "#ui/components/code-editor/editor-options.ts";
import { MonacoEditor } from "#ui/components/code-editor/monaco-editor.tsx";
import { disposeOfTextModel, replaceText } from "#ui/components/code-editor/text-models.ts";
import { DrawerSubTitle } from "#ui/components/drawer/rows.tsx";
import { OnceInView } from "#ui/components/layout/once-in-view.tsx";
import { Div } from "#ui/elements/elements.ts";
import { createTextEdits, type TextEdits } from "./text-edits.ts";

const languages: Readonly<Record<string, string>> = { json: "json", yaml: "yaml", yml: "yaml" };

const getLanguage = (name: string) =>
  languages[name.slice(name.lastIndexOf(".") + 1)] ?? "plaintext";

const Entry = ({
  name,
  text,
  edits,
  readOnly,
}: {
  readonly name: string;
  readonly text: string;
  readonly edits: TextEdits;
  readonly readOnly: boolean;
}) => {
  // Other config maps may have an entry of that name.
  const style = { minHeight: 60, height: Math.min(text.split("\n").length * 19 + 12, 400) };
  const editorId = `config-map-data-${name}-${useId()}`;

  // Its tab may be hidden for a while, which disposes of the text, and be shown again.
  useEffect(
    () => replaceText(editorId, edits.edited.get(name) ?? text),
    [edits, editorId, name, text],
  );
  useEffect(() => () => disposeOfTextModel(editorId), [editorId]);

  return (
    <Div $padding={{ horizontal: "s", bottom: "xs" }}>
      <DrawerSubTitle $padding={{ vertical: "xs" }}>{name}</DrawerSubTitle>
      <Div
        $border={{ width: "xxs", color: "grey60", radius: "s" }}
        $style={{ resize: "vertical", overflow: "hidden" }}
      >
        <OnceInView style={style}>
          <MonacoEditor
            id={editorId}
            value={edits.edited.get(name) ?? text}
            language={getLanguage(name)}
            readOnly={readOnly}
            options={embeddedEditorOptions}
            style={style}
            onChange={(typed) => edits.type(name, typed)}
          />
        </OnceInView>
      </Div>
    </Div>
  );
};

/** The texts of a config map, which can be changed in place. */
export const ConfigMapData = observer(({ object, clusterId }: DetailsProps<ConfigMap>) => {
  const store = useInject(configMapStoreInjectionToken, { clusterId });
  const showSuccess = useInject(showSuccessNotificationInjectionToken);
  const showError = useInject(showErrorNotificationInjectionToken);
  const { data = {}, immutable = false } = object;
  const [unsaved] = useState(() => getUnsavedTexts(clusterId, object));
  const [edits] = useState(() => createTextEdits(data, unsaved.read()));

  useEffect(() => edits.follow(object.data ?? {}), [edits, object]);
  useEffect(() => autorun(() => unsaved.keep(Object.fromEntries(edits.edited))), [edits, unsaved]);

  const save = async () => {
    const changed = Object.fromEntries(edits.edited);

    try {
      await store.patch(object, { data: changed }, "merge");
      edits.markAsSaved(changed);
      showSuccess(
        <>
          ConfigMap <b>{object.getName()}</b> successfully updated.
        </>,
      );
    } catch (error) {
      showError(`Failed to save config map: ${formatUnknownError(error)}`);
    }
  };

  return (
    <>
      {Object.entries(data).map(([name, text]) => (
        <Entry key={name} name={name} text={text} edits={edits} readOnly={immutable} />
      ))}
      {!immutable && (
        <Div $padding={{ horizontal: "s", vertical: "xs" }}>
          <PrimaryButton $enabled={edits.edited.size > 0} $onClick={save}>
            Save
          </PrimaryButton>
        </Div>
      )}
    </>
  );
});
