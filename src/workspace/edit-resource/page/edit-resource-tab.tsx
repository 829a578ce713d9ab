/*
 * Shows the tab in which a Kubernetes object is edited as text. The tab's data supplies the input,
 * the model and the unsaved text, and these decide between a spinner, the editor and a message.
 * The editor reads and writes through the model's configuration, so it holds no state of its own
 * here. Being observers, both components render again when the observables they read change.
 */
import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import { parseKubeApi } from "#kube/api/paths.ts";
import { Button } from "#ui/components/buttons/button.tsx";
import { Unavailable } from "#ui/components/code-editor/unavailable.tsx";
import { EditIcon, RefreshIcon } from "#ui/components/icons/named-icons.tsx";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import { ToolbarButton } from "#ui/components/toolbar/toolbar-buttons.tsx";
import { closeSpecificTabInjectionToken, type DockTabProps } from "#workspace/dock/contracts.ts";
import { getDockTabInjectableBunch } from "#workspace/dock/declaring/contracts.ts";
import { EditorTab } from "#workspace/editor-panels/contracts.ts";
import { editResourceDockTabType } from "../contracts.ts";
import type { EditResourceModel } from "../model.ts";
import { editResourceTabData } from "./tab-data.ts";

const Editor = observer(
  ({ tab, model }: { readonly tab: DockTabProps; readonly model: EditResourceModel }) => {
    const { value, onChange, error } = model.configuration;

    return (
      <EditorTab
        tab={tab}
        value={value.get()}
        onChange={onChange}
        onError={error.onChange}
        error={error.value.get()}
        save={model.save}
        savingMessage="Saving..."
        comparison={{
          label: "Compare with the saved object",
          original: model.savedText.get(),
        }}
        saveActions={
          <ToolbarButton
            Icon={RefreshIcon}
            $tooltip="Discard changes and load again"
            aria-label="Discard changes and load again"
            $onClick={model.reload}
          />
        }
      />
    );
  },
);

/**
 * The tab itself is the key under which its data is injected, so the input, model and text below
 * belong to this one tab.
 */
const EditResource = observer((tab: DockTabProps) => {
  const data = useInject(editResourceTabData.data, tab);
  const input = data.input.get();
  const model = data.model.get();
  const close = useInject(closeSpecificTabInjectionToken, tab);

  // Read before the branches because the spinner and the messages both pass it on, so typed text
  // stays at hand while there is no editor.
  const typedText = data.unsavedText.get();

  // The cluster may be out of reach for long.
  if (!input || !model) {
    return (
      <Unavailable typedText={typedText}>
        <Spinner $size="xl" />
      </Unavailable>
    );
  }

  // Being gone is checked first: an object that was loaded and then disappeared leaves the editor
  // for the message below, even if the model still holds it.
  if (!model.gone.get() && model.resource.get()) {
    return <Editor tab={tab} model={model} />;
  }

  return (
    <Unavailable typedText={typedText} tryAgain={model.load}>
      {model.gone.get() ? (
        <>
          {parseKubeApi(input.selfLink)?.name ?? "The resource"} no longer exists.
          <Button plain label="Close tab" $onClick={close} />
        </>
      ) : (
        "Resource not found"
      )}
    </Unavailable>
  );
});

export const editResourceTab = getDockTabInjectableBunch({
  type: editResourceDockTabType,
  Icon: () => <EditIcon $size="m" />,
  Component: EditResource,
});
