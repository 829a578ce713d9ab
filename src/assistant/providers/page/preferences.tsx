/*
 * Shows the AI providers in the integration preferences, one block for each visible provider. A
 * block looks up its name, description, instances and further preferences by the provider's kind,
 * and leaves out what isn't registered. Adding and editing go through the same function, which
 * opens the modal, while removing is done directly from the row. The components are observers, so
 * they render again when the lists or names they read change.
 */
import { observer } from "mobx-react";
import { aiProviderNameInjectionToken } from "#core/ai-chat/contracts.ts";
import { aiProviderInjectionToken } from "#core/ai-engine/contracts.ts";
import { forUserAlone } from "#core/ai-tool-driving/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { isVisible } from "#core/utilities/contributions/contributions.ts";
import { PlainButton } from "#ui/components/buttons/action-buttons.tsx";
import { IconButton } from "#ui/components/buttons/icon-button.tsx";
import { AddIcon, DeleteIcon, EditIcon } from "#ui/components/icons/named-icons.tsx";
import { SectionBlock, SectionGroup } from "#ui/components/layout/sections.tsx";
import { Div, Span } from "#ui/elements/elements.ts";
import {
  aiIntegrationsSectionId,
  integrationPreferencesItemInjectionToken,
} from "#workspace/integrations/contracts.ts";
import {
  aiProviderInstanceFormInjectionToken,
  aiProviderInstanceListForKindInjectionToken,
  aiProviderInstanceNameInjectionToken,
  preferencesOfAiProviderInjectionToken,
  providerDescriptionInjectionToken,
  removeAiProviderInstanceForKindInjectionToken,
} from "../contracts.ts";
import { editAiProviderInstanceInjectable } from "./instance-modal.tsx";

type OfKind = { readonly kind: string };

/**
 * Reads the name itself instead of getting it from the list, so a renamed instance renders its own
 * row and button labels again. The id is required here, which makes the edit button open the modal
 * for editing.
 */
const Instance = observer(({ kind, instanceId }: OfKind & { readonly instanceId: string }) => {
  const name = useInject(aiProviderInstanceNameInjectionToken.for(kind), instanceId).get();
  const remove = useInject(removeAiProviderInstanceForKindInjectionToken.for(kind));
  const edit = useInject(editAiProviderInstanceInjectable);

  return (
    <Div
      $flex={{ verticalAlign: "center", gap: "xs" }}
      $padding={{ vertical: "xxs", horizontal: "s" }}
      $border={{ radius: "m", color: "borderPrimary" }}
    >
      <Span $flexChild $font={{ textOverflow: "ellipsis" }} $color="textHighlight">
        {name}
      </Span>
      <IconButton
        Icon={EditIcon}
        label={`Edit ${name}`}
        $onClick={() => edit({ kind, instanceId })}
      />
      <IconButton Icon={DeleteIcon} label={`Remove ${name}`} $onClick={() => remove(instanceId)} />
    </Div>
  );
});

const Provider = observer(({ kind }: OfKind) => {
  // Each lookup below gives a list, of which the first entry is taken. A kind that has registered
  // nothing for a part gets undefined from the empty list, and that part is not rendered.
  const injectMany = useInject(computedInjectManyInjectionToken);
  const [name] = injectMany(aiProviderNameInjectionToken.for(kind)).get();
  const [Description] = injectMany(providerDescriptionInjectionToken.for(kind)).get();
  const [Preferences] = injectMany(preferencesOfAiProviderInjectionToken.for(kind)).get();
  // This is the reactive list of ids, not the ids themselves, which is why it is read once more
  // with get() when the rows are rendered. It is undefined for a kind without instances of its
  // own.
  const [instances] = injectMany(aiProviderInstanceListForKindInjectionToken.for(kind)).get();
  // The modal needs a form for the kind, so Add is offered only where one is registered. A kind
  // without one can still show its description and preferences.
  const hasForm = injectMany(aiProviderInstanceFormInjectionToken.for(kind)).get().length > 0;
  // The Add button calls this with the kind alone. The missing id makes the modal start as a new
  // instance, named after the provider.
  const edit = useInject(editAiProviderInstanceInjectable);

  return (
    <SectionBlock>
      <Div $flex={{ verticalAlign: "center", horizontalAlign: "space-between" }}>
        <SectionBlock.Title>{name}</SectionBlock.Title>
        {hasForm && (
          <PlainButton Icon={AddIcon} aria-label={`Add ${name}`} $onClick={() => edit({ kind })}>
            Add
          </PlainButton>
        )}
      </Div>
      {Description && (
        <SectionBlock.Content>
          <Description />
        </SectionBlock.Content>
      )}
      {instances?.get().map((instanceId) => (
        <Instance key={instanceId} kind={kind} instanceId={instanceId} />
      ))}
      {Preferences && <Preferences />}
    </SectionBlock>
  );
});

/** Who answers in AI chats. */
const AiIntegrations = observer(() => {
  // Higher priorities come first: of 10 and 30, the provider with 30 is on top. Equal ones keep
  // the order of the list, as the sort is stable, and toSorted works on a copy, so the injected
  // list isn't reordered.
  const providers = useInject(computedInjectManyInjectionToken)(aiProviderInjectionToken).get();

  return (
    <SectionGroup {...forUserAlone}>
      {providers
        .filter(isVisible)
        .toSorted((one, other) => other.priority - one.priority)
        .map(({ kind }) => (
          <Provider key={kind} kind={kind} />
        ))}
    </SectionGroup>
  );
});

/**
 * Contributes the component through the token of the preferences items, with parentId placing it
 * under the section for AI integrations.
 */
export const aiIntegrationsInjectable = getInjectable({
  id: "ai-integrations",
  injectionToken: integrationPreferencesItemInjectionToken,
  instantiate: () => ({
    id: "ai-providers",
    parentId: aiIntegrationsSectionId,
    orderNumber: 10,
    Component: AiIntegrations,
  }),
});
