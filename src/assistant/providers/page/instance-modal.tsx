/*
 * Lets the user add or edit an instance of an AI provider in a modal. The function at the end
 * settles the starting name, loads the form's values for the kind and sets the telemetry context
 * before it opens the modal, then clears that context once the opener has resolved. The modal
 * looks up its fields, their validity and the saving functions by kind, so one component serves
 * different kinds. An undefined instanceId means adding, and any other means editing.
 */
import { runInAction } from "mobx";
import { observer } from "mobx-react";
import { useState } from "react";
import { aiProviderNameInjectionToken } from "#core/ai-chat/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { make } from "#core/container/injectable.ts";
import { asNonReactive } from "#core/utilities/reactive/reactive.ts";
import { PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import { TextInput } from "#ui/components/inputs/text-input.tsx";
import { Heading } from "#ui/components/layout/headings.tsx";
import {
  getModalInjectableBunch,
  getModalKind,
  getModalOpenerInjectable,
  type ModalProps,
  useRespondFromModal,
} from "#ui/components/modal-stack/contracts.ts";
import { TitledModal } from "#ui/components/modals/frame.tsx";
import { Div, Label } from "#ui/elements/elements.ts";
import {
  addAiProviderInstanceForKindInjectionToken,
  aiProviderInstanceFormInjectionToken,
  aiProviderInstanceFormValidityInjectionToken,
  aiProviderInstanceModalTelemetryContextInjectionToken,
  aiProviderInstanceNameInjectionToken,
  loadFormValuesForKindInjectionToken,
  updateAiProviderInstanceForKindInjectionToken,
} from "../contracts.ts";
import { PingButton } from "./ping.tsx";

type Instance = {
  readonly kind: string;
  /** Nothing for a new one. */
  readonly instanceId?: string | undefined;
};

/**
 * The opener, the component's registration and the answer from within the modal share this kind.
 * The name is required here, unlike in Instance, because the caller settles it before opening.
 */
const instanceModalKind =
  getModalKind<[instance: Instance & { readonly name: string }]>()("ai-provider-instance");

const InstanceModal = observer(
  ({
    input: [{ kind, instanceId, name: currentName }],
  }: ModalProps<[Instance & { readonly name: string }]>) => {
    const respond = useRespondFromModal(instanceModalKind);
    const Fields = useInject(aiProviderInstanceFormInjectionToken.for(kind));
    // Read inside the observer, so Save is enabled or disabled as the validity of the form
    // changes.
    const { isValid } = useInject(aiProviderInstanceFormValidityInjectionToken.for(kind)).get();
    const providerName = useInject(aiProviderNameInjectionToken.for(kind));
    const add = useInject(addAiProviderInstanceForKindInjectionToken.for(kind));
    const update = useInject(updateAiProviderInstanceForKindInjectionToken.for(kind));
    // The current name is just the starting value. What is typed stays in this component until
    // Save, so the title of an edited instance doesn't change while typing.
    const [name, setName] = useState(currentName);

    return (
      <TitledModal
        title={instanceId === undefined ? `Add ${providerName}` : `Edit ${currentName}`}
        onClose={respond}
        tools={<PingButton aiProviderKind={kind} />}
        action={
          <PrimaryButton
            $enabled={isValid}
            $onClick={async () => {
              // Only the name is passed along, as the other values are kept in the form's own
              // state for the kind. The modal closes after the saving has resolved: if it rejects,
              // respond isn't reached and the modal stays open with what was typed.
              await (instanceId === undefined ? add(name) : update(instanceId, name));
              respond();
            }}
          >
            Save
          </PrimaryButton>
        }
        $flex={{ direction: "vertical", gap: "m" }}
      >
        <Div $flex={{ direction: "vertical", gap: "xxs" }}>
          <Label htmlFor="ai-provider-instance-name">
            <Heading.Subsection>Name</Heading.Subsection>
          </Label>
          <TextInput
            id="ai-provider-instance-name"
            value={name}
            onChange={({ currentTarget }) => setName(currentTarget.value)}
          />
        </Div>
        <Fields />
      </TitledModal>
    );
  },
);

export const instanceModal = getModalInjectableBunch({
  kind: instanceModalKind,
  Component: InstanceModal,
  isForUserAlone: true,
});

export const openInstanceModalInjectable = getModalOpenerInjectable(instanceModalKind);

/** Lets the user set up an instance, or a new one. */
export const editAiProviderInstanceInjectable = make(
  "edit-ai-provider-instance",
  (di) =>
    async ({ kind, instanceId }: Instance) => {
      const telemetryContext = di.inject(aiProviderInstanceModalTelemetryContextInjectionToken);
      // A new instance starts with the name of its provider, an existing one with the name it has
      // now.
      const name =
        instanceId === undefined
          ? di.inject(aiProviderNameInjectionToken.for(kind))
          : asNonReactive(di.inject(aiProviderInstanceNameInjectionToken.for(kind), instanceId));

      // This has to finish before the modal opens, since the fields show the form state of the
      // kind, which may still hold what was entered for another instance.
      await di.inject(loadFormValuesForKindInjectionToken.for(kind))(instanceId);
      // Set before opening, because the ping button in the modal reads it when a try ends. After
      // an await, code no longer runs in an action that began earlier, hence runInAction.
      runInAction(() =>
        telemetryContext.set({ mode: instanceId ? "edit" : "add", uiOrigin: "preferences" }),
      );
      await di.inject(openInstanceModalInjectable)({ kind, instanceId, name });
      runInAction(() => telemetryContext.set(undefined));
    },
);
