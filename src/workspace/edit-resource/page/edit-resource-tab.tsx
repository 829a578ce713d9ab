import { observer } from "mobx-react";
import { useRef, useState } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { parseKubeApi } from "#kube/api/paths.ts";
import { Button } from "#ui/components/buttons/button.tsx";
import type { EditorHandle } from "#ui/components/code-editor/contracts.ts";
import {
  EditIcon,
  RefreshIcon,
  SaveIcon,
  SplitScreenIcon,
} from "#ui/components/icons/named-icons.tsx";
import { InfoPanel } from "#ui/components/indicators/notice.tsx";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import {
  Toolbar,
  ToolbarDivider,
  ToolbarItems,
  ToolbarResizableSeparator,
} from "#ui/components/toolbar/toolbar.tsx";
import { ToolbarButton, ToolbarToggleButton } from "#ui/components/toolbar/toolbar-buttons.tsx";
import { Div } from "#ui/elements/elements.ts";
import {
  closeSpecificTabInjectionToken,
  type DockTabProps,
  dockTabContentInjectionToken,
  dockTabIconInjectionToken,
} from "#workspace/dock/contracts.ts";
import {
  DiffEditorPanel,
  EditorPanel,
  EditorSearchButton,
  EditorStatus,
} from "#workspace/editor-panels/contracts.ts";
import type { EditResourceModel } from "../model.ts";
import { editResourceTabData, editResourceTabType } from "./tab-data.ts";

const Gone = ({ tab, selfLink }: { readonly tab: DockTabProps; readonly selfLink: string }) => {
  const close = useInject(closeSpecificTabInjectionToken, tab);

  return (
    <InfoPanel>
      {parseKubeApi(selfLink)?.name ?? "The resource"} no longer exists.
      <Button plain label="Close tab" $onClick={close} />
    </InfoPanel>
  );
};

const Editor = observer(
  ({ tab, model }: { readonly tab: DockTabProps; readonly model: EditResourceModel }) => {
    const { value, onChange, error } = model.configuration;
    const editor = useRef<EditorHandle>(null);
    const [isSaving, setIsSaving] = useState(false);
    const [isCompared, setIsCompared] = useState(false);
    const text = value.get();

    const save = async () => {
      if (!isSaving && !error.value.get()) {
        setIsSaving(true);
        await model.save().finally(() => setIsSaving(false));
      }
    };

    const editorProps = {
      tabId: tab.tabId,
      ref: editor,
      onChange,
      onError: error.onChange,
      onSave: save,
    };

    return (
      <Div $flex={{ direction: "vertical" }} $height="full">
        <Toolbar>
          <ToolbarItems>
            <ToolbarButton
              Icon={SaveIcon}
              $tooltip="Save"
              aria-label="Save"
              $enabled={!isSaving && !error.value.get()}
              $onClick={save}
            />
            <ToolbarButton
              Icon={RefreshIcon}
              $tooltip="Discard changes and load again"
              aria-label="Discard changes and load again"
              $onClick={model.reload}
            />
            <ToolbarDivider />
            <EditorSearchButton monacoEditorRef={editor} />
            <ToolbarToggleButton
              Icon={SplitScreenIcon}
              active={isCompared}
              $tooltip="Compare with the saved object"
              aria-label="Compare with the saved object"
              $onClick={() => setIsCompared(!isCompared)}
            />
            <EditorStatus
              waiting={isSaving}
              submittingMessage="Saving..."
              error={error.value.get()}
            />
            <ToolbarResizableSeparator />
          </ToolbarItems>
        </Toolbar>
        {isCompared ? (
          <DiffEditorPanel {...editorProps} original={model.savedText.get()} modified={text} />
        ) : (
          <EditorPanel {...editorProps} dockId={tab.dockId} value={text} />
        )}
      </Div>
    );
  },
);

const EditResource = observer((tab: DockTabProps) => {
  const data = useInject(editResourceTabData.data, tab);
  const input = data.input.get();
  const model = data.model.get();

  if (!input || !model) {
    return (
      <Div $flex={{ verticalAlign: "center", horizontalAlign: "center" }} $height="full">
        <Spinner $size="xl" />
      </Div>
    );
  }

  if (model.gone.get()) {
    return <Gone tab={tab} selfLink={input.selfLink} />;
  }

  return model.resource.get() ? (
    <Editor tab={tab} model={model} />
  ) : (
    <InfoPanel>Resource not found</InfoPanel>
  );
});

export const editResourceTabContentInjectable = getInjectable({
  id: "edit-resource-tab-content",
  injectionToken: dockTabContentInjectionToken.for(editResourceTabType),
  instantiate: () => EditResource,
});

export const editResourceTabIconInjectable = getInjectable({
  id: "edit-resource-tab-icon",
  injectionToken: dockTabIconInjectionToken.for(editResourceTabType),
  instantiate: () => () => <EditIcon $size="m" />,
});
