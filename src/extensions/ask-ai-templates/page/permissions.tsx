/*
 * Shows the templates that extensions declare as rows in the extension permission settings, where
 * the user approves, revokes, forgets or limits them. Declarations and owners are combined into
 * one reactive list, which is then grouped by extension name. Rows read their status from the
 * record store, so a decision made elsewhere shows here too. Turning a switch on goes through the
 * approvals, whereas the other decisions go to the permission actions. Navigation to a row works
 * by a shared text key made of extension name and title.
 */
import { computed } from "mobx";
import { observer } from "mobx-react";
import { useEffect, useRef } from "react";
import { askAiFunctionOwnerInjectionToken } from "#core/ask-ai-functions/contracts.ts";
import {
  type AskAiTemplate,
  askAiTemplateDeclarationInjectionToken,
  navigateToAskAiTemplatePermissionHostInjectionToken,
} from "#core/ask-ai-templates/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { make, provide } from "#core/container/injectable.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import {
  ExtensionPermissionsOfExtension,
  focusedExtensionPermissionReactiveInjectionToken,
  getExtensionPermissionsPartInjectableBunch,
  navigateToExtensionPermissionsInjectionToken,
} from "#extensions/permissions/contracts.ts";
import { IconButton } from "#ui/components/buttons/icon-button.tsx";
import { Switch } from "#ui/components/controls/switch.tsx";
import { getMaterialIcon, HelpOutlineIcon } from "#ui/components/icons/named-icons.tsx";
import { Div, Span } from "#ui/elements/elements.ts";
import { effectiveAiToolDisplayNameInjectionToken } from "#workspace/ai-tools/contracts.ts";
import { showPreferencesInjectionToken } from "#workspace/preferences/contracts.ts";
import { getApprovalText } from "../prompts.ts";
import type { TemplateRecordRef } from "../records.ts";
import { approvalsInjectable } from "./approvals.ts";
import { openLimitsModalInjectable } from "./limits-dialog.tsx";
import { permissionActionsInjectable } from "./permission-actions.ts";
import { recordStoreInjectable } from "./record-store.ts";

const ForgetIcon = getMaterialIcon("history");
const LimitsIcon = getMaterialIcon("speed");
const DenyAllIcon = getMaterialIcon("block");

type DeclaredTemplate = { readonly ref: TemplateRecordRef; readonly template: AskAiTemplate };

/** The templates of all extensions that are there. */
export const declaredTemplatesInjectable = make("declared-ask-ai-templates", (di) => {
  const injectMany = di.inject(computedInjectManyInjectionToken);
  const declarations = injectMany(askAiTemplateDeclarationInjectionToken);
  const owners = injectMany(askAiFunctionOwnerInjectionToken);

  // Recomputed when a declaration or an owner comes or goes, so the rows stay in step with the
  // extensions.
  return computed(() =>
    declarations.get().flatMap(({ template, scopeIds }): readonly DeclaredTemplate[] => {
      // The first registered lookup turns scope ids into the owner. A declaration without an owner
      // yields an empty array, which flatMap drops, so each entry left has an extension name for
      // its record.
      const owner = owners.get()[0]?.(scopeIds);

      return owner
        ? [
            {
              template,
              ref: {
                extensionName: owner.name,
                templateId: template.id,
                title: template.title,
                use: template.use,
              },
            },
          ]
        : [];
    }),
  );
});

const statuses = {
  approved: "You let the extension ask this.",
  "not-approved": "You will be asked when the extension first wants to ask this.",
  denied: "You don't let the extension ask this.",
};

/**
 * The switch takes its state from the record, not from the click: turning it on only asks, and it
 * counts as on once an approval is recorded. Turning it off revokes at once.
 */
const Permission = observer(({ declared }: { readonly declared: DeclaredTemplate }) => {
  const { ref, template } = declared;
  const { approval, denial } = useInject(recordStoreInjectable).find(ref);
  const { revoke, forget } = useInject(permissionActionsInjectable);
  const { ask } = useInject(approvalsInjectable);
  const openLimits = useInject(openLimitsModalInjectable);
  const toolName = useInject(effectiveAiToolDisplayNameInjectionToken).get() ?? "AI";
  // This text must be built just as in the navigation below. For an extension "notes" and a
  // template "Summarise" both give "notes: Summarise"; a difference in either place would leave
  // the row neither highlighted nor scrolled to.
  const isFocused =
    useInject(focusedExtensionPermissionReactiveInjectionToken).get() ===
    `${ref.extensionName}: ${template.title}`;
  const row = useRef<HTMLDivElement>(null);
  // An approval wins over a denial if a record holds both, and a record with neither is one the
  // user has still to decide.
  const status = approval ? "approved" : denial ? "denied" : "not-approved";

  // Runs when the focus changes and not at other renders, so a changed record doesn't pull the
  // list back to this row.
  useEffect(() => {
    if (isFocused) {
      row.current?.scrollIntoView({ behavior: "smooth", block: "nearest" });
    }
  }, [isFocused]);

  return (
    <Div
      ref={row}
      $flex={{ verticalAlign: "center", horizontalAlign: "space-between", gap: "s" }}
      {...(isFocused && { $backgroundColor: "grey70" as const })}
      aria-label={template.title}
      role="group"
    >
      <Span $color="textDefault">{template.title}</Span>
      <Div $flex={{ verticalAlign: "center", gap: "xs" }} $flexChild="fixed">
        <Switch
          size="small"
          checked={status === "approved"}
          aria-description={statuses[status]}
          onChange={(isOn) =>
            isOn
              ? void ask(
                  {
                    extensionName: ref.extensionName,
                    toolName,
                    title: template.title,
                    template: template.template,
                    schema: template.schema,
                    use: template.use,
                  },
                  template.id,
                )
              : revoke(ref)
          }
        >
          {status === "approved" ? "Revoke" : "Approve"}
        </Switch>
        {status === "not-approved" ? (
          <HelpOutlineIcon $size="m" $tooltip={statuses[status]} />
        ) : (
          <IconButton
            Icon={ForgetIcon}
            iconSize="m"
            label="Forget the approval"
            $tooltip="Will ask approval the next time invoked."
            $onClick={() => forget(ref)}
          />
        )}
        {template.use === "answer" && (
          <IconButton
            Icon={LimitsIcon}
            iconSize="m"
            label="Limits"
            $onClick={() => void openLimits(ref)}
          />
        )}
      </Div>
    </Div>
  );
});

const OfExtension = observer(({ extensionName }: { readonly extensionName: string }) => {
  const { denyAll } = useInject(permissionActionsInjectable);
  const templates = useInject(declaredTemplatesInjectable)
    .get()
    .filter(({ ref }) => ref.extensionName === extensionName);

  // Without templates this gives false, which React renders as nothing, so the extension gets no
  // empty section.
  return (
    templates.length > 0 && (
      <ExtensionPermissionsOfExtension
        extensionName={extensionName}
        actions={[
          {
            id: "deny-all",
            Icon: DenyAllIcon,
            tooltip: "Deny all questions to AI",
            // Covers every declared template of this extension, whatever its use or present
            // status. The approval text goes along because a denial stores the text it was given
            // for.
            onClick: () =>
              denyAll(
                templates.map(({ ref, template }) => ({ ref, text: getApprovalText(template) })),
              ),
          },
        ]}
      >
        {templates.map((declared) => (
          <Permission key={`${declared.ref.use}-${declared.ref.templateId}`} declared={declared} />
        ))}
      </ExtensionPermissionsOfExtension>
    )
  );
});

/**
 * A set keeps the first of equal names in order, so templates of "a", "b" and "a" give "a" and
 * "b", and one block for each.
 */
const getExtensionNames = (templates: readonly DeclaredTemplate[]) => [
  ...new Set(templates.map(({ ref }) => ref.extensionName)),
];

export const templatePermissionsPart = getExtensionPermissionsPartInjectableBunch({
  id: "ask-ai-templates",
  orderNumber: 20,
  Component: observer(() =>
    getExtensionNames(useInject(declaredTemplatesInjectable).get()).map((extensionName) => (
      <OfExtension key={extensionName} extensionName={extensionName} />
    )),
  ),
  OfExtension,
  extensionsAsking: (di) => {
    const templates = di.inject(declaredTemplatesInjectable)();

    return computed(() => getExtensionNames(templates.get()));
  },
});

export const navigateToTemplatePermissionInjectable = provide(
  navigateToAskAiTemplatePermissionHostInjectionToken,
  (di) =>
    async ({ template, scopeIds }) => {
      const owner = di.injectMany(askAiFunctionOwnerInjectionToken)[0]?.(scopeIds);
      const [navigate] = di.injectMany(navigateToExtensionPermissionsInjectionToken);

      // Both an owner and a registered navigation are needed to reach the row. Failing either, the
      // user is still shown the extensions part of the preferences.
      if (owner && navigate) {
        await navigate(`${owner.name}: ${template.title}`);
      } else {
        await di.inject(showPreferencesInjectionToken)("extensions");
      }
    },
);
