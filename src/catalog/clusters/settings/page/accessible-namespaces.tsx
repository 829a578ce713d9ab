/*
 * Lets the user edit the set of namespaces that he names for a cluster. The typed text is local
 * state, and each render derives the names and the first wrong one from it. Submitting the form
 * puts valid names into the observable set of the preferences, and the cross beside a name deletes
 * it from there. The list is drawn from that same set, so no second copy has to be kept in step.
 */
import { runInAction } from "mobx";
import { observer } from "mobx-react";
import { useId, useState } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { replaceObservableSet } from "#core/utilities/reactive/observable-set.ts";
import { clusterAccessibleNamespacesPreferencesInjectionToken } from "#kube/clusters/preferences/contracts.ts";
import { PlainButton } from "#ui/components/buttons/action-buttons.tsx";
import { AddIcon, CloseIcon } from "#ui/components/icons/named-icons.tsx";
import { TextInput } from "#ui/components/inputs/text-input.tsx";
import { isSystemName } from "#ui/components/inputs/validators.ts";
import { Setting } from "#ui/components/layout/setting.tsx";
import { Form, Li, Span, Ul } from "#ui/elements/elements.ts";
import { getSettingsBlockInjectable } from "./sections.ts";

const AccessibleNamespaces = observer(({ clusterId }: { readonly clusterId: string }) => {
  // This is the stored set itself, not a copy: changing it changes the preference.
  const namespaces = useInject(clusterAccessibleNamespacesPreferencesInjectionToken, clusterId);
  const inputId = useId();
  const [text, setText] = useState("");

  // Several names can be added at once, with spaces, commas or line breaks between them. "a, b "
  // splits into "a", "b" and an empty text, which the filter drops.
  const names = text.split(/[\s,]+/).filter(Boolean);
  // One wrong name holds back the whole entry, so that nothing is added in part.
  const wrongName = names.find((name) => !isSystemName(name));

  // The form calls this on each submit, so the condition of the button is checked here again.
  const add = () => {
    if (names.length > 0 && !wrongName) {
      // With "a" in the set and "a b" typed, the list is a, a, b. The set keeps each name once, so
      // duplicates need no check.
      replaceObservableSet(namespaces, [...namespaces, ...names]);
      setText("");
    }
  };

  return (
    <Setting
      title="Accessible Namespaces"
      inputId={inputId}
      problem={wrongName && `No namespace can have the name "${wrongName}".`}
      hint="For a cluster whose namespaces you may not list: name those that you have access to. Without any, Ostrel asks the cluster."
    >
      <Form
        $flex={{ verticalAlign: "center", gap: "xs" }}
        onSubmit={(event) => {
          // Otherwise the browser would submit the form itself and load the page anew.
          event.preventDefault();
          add();
        }}
      >
        <TextInput
          id={inputId}
          spellCheck={false}
          placeholder="Add a namespace"
          value={text}
          onChange={({ currentTarget }) => setText(currentTarget.value)}
        />
        <PlainButton type="submit" Icon={AddIcon} $enabled={names.length > 0 && !wrongName}>
          Add
        </PlainButton>
      </Form>
      {namespaces.size > 0 && (
        <Ul $flex={{ gap: "xs", wrap: true }}>
          {[...namespaces].map((name) => (
            <Li
              key={name}
              $flex={{ verticalAlign: "center", gap: "xxs" }}
              $height="xl"
              $padding={{ left: "xs", right: "xxs" }}
              $border={{ radius: "m" }}
              $backgroundColor="grey60"
            >
              <Span $font={{ size: "s" }}>{name}</Span>
              <CloseIcon
                $size="m"
                title={`Remove ${name}`}
                $onClick={() => runInAction(() => namespaces.delete(name))}
              />
            </Li>
          ))}
        </Ul>
      )}
    </Setting>
  );
});

export const accessibleNamespacesBlockInjectable = getSettingsBlockInjectable({
  id: "accessible-namespaces",
  parentId: "namespaces",
  orderNumber: 10,
  Component: AccessibleNamespaces,
});
