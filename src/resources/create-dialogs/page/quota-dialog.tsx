/*
 * Lets the user build a ResourceQuota by setting limits one at a time before creating it. The
 * fields for a single limit hold a draft, which goes into the form's map only when it is set; the
 * list below them and the request are both derived from that map. Setting a resource again
 * replaces its value, and clearing it stores an empty one, which leaves it out of both.
 */
import { type KeyboardEvent, useId, useState } from "react";
import { useDi } from "#core/container/components/use-inject.ts";
import { hasModifier } from "#core/utilities/page/triggers.ts";
import { resourceQuotaStoreInjectionToken } from "#kube/kinds/resource-quota/resource-quota.ts";
import { Button } from "#ui/components/buttons/button.tsx";
import {
  AddIcon,
  ClearIcon,
  EditIcon,
  LooksOneIcon,
  MemoryIcon,
  StorageIcon,
} from "#ui/components/icons/named-icons.tsx";
import { Input } from "#ui/components/inputs/input.tsx";
import { Select } from "#ui/components/select/select.tsx";
import { Div, Button as PlainElement, Span } from "#ui/elements/elements.ts";
import { openAddQuotaDialogInjectionToken } from "../contracts.ts";
import { CreateForm } from "./create-form.tsx";
import { declareDialog } from "./declare-dialog.tsx";
import { defaultNamespace, Field, NameField, NamespaceField } from "./fields.tsx";

/**
 * These strings serve as options, as keys of the map and, unchanged, as the keys sent to the
 * cluster. Their order is also that of the list of set limits, whatever order the user followed.
 */
const resources = [
  "limits.cpu",
  "limits.memory",
  "requests.cpu",
  "requests.memory",
  "requests.storage",
  "persistentvolumeclaims",
  "count/pods",
  "count/persistentvolumeclaims",
  "count/services",
  "count/secrets",
  "count/configmaps",
  "count/replicationcontrollers",
  "count/deployments.apps",
  "count/replicasets.apps",
  "count/statefulsets.apps",
  "count/jobs.batch",
  "count/cronjobs.batch",
  "count/deployments.extensions",
] as const;

/**
 * From resource to value; a missing key and an empty value both mean that no limit is set.
 */
type Quotas = Readonly<Record<string, string>>;

/**
 * Counted in characters: longer input is cut while typing, so "12345678901" becomes "1234567890".
 */
const longestValue = 10;

const getIcon = (resource: string) => {
  // Must come first, as counts are told by their prefix alone: "count/pods" ends here.
  if (resource.startsWith("count/")) {
    return LooksOneIcon;
  }

  // "limits.cpu" and "requests.memory" match; "requests.storage" and "persistentvolumeclaims" get
  // the storage icon.
  return /\.(cpu|memory)$/.test(resource) ? MemoryIcon : StorageIcon;
};

const ResourceLabel = ({ resource }: { readonly resource: string }) => {
  const ResourceIcon = getIcon(resource);

  return (
    <Span $flex={{ verticalAlign: "center", gap: "xs" }}>
      <ResourceIcon $size="m" />
      {resource}
    </Span>
  );
};

const QuotaFields = ({
  quotas,
  setQuota,
}: {
  readonly quotas: Quotas;
  readonly setQuota: (resource: string, value: string) => void;
}) => {
  const id = useId();
  // Undefined until a resource is picked, and again once the selection is cleared.
  const [resource, setResource] = useState<string>();
  const [value, setValue] = useState("");
  // Switches the button between adding and editing. A cleared limit holds an empty string and so
  // counts as not set.
  const isSet = resource !== undefined && Boolean(quotas[resource]);

  // Without a resource nothing happens and the typed value stays. Otherwise the value is emptied
  // for the next limit while the resource stays selected; setting an empty value removes the
  // limit.
  const set = () => {
    if (resource !== undefined) {
      setQuota(resource, value);
      setValue("");
    }
  };

  const press = (event: KeyboardEvent) => {
    // Space works like Enter here, so pressing it sets the limit and isn't typed into the value.
    // Repeats of a held key and presses with a modifier don't set anything.
    if ([" ", "Enter"].includes(event.key) && !event.repeat && !hasModifier(event)) {
      // Otherwise Enter would create the quota as it is so far.
      event.preventDefault();
      // Keeps the key from the handlers of the elements around this input.
      event.stopPropagation();
      set();
    }
  };

  return (
    <Field label="Values" htmlFor={id}>
      <Div $flex={{ verticalAlign: "center", gap: "xs" }}>
        <Div $flexChild={2}>
          <Select
            id={id}
            placeholder="Select a quota.."
            options={resources}
            value={resource}
            formatOptionLabel={(option) => <ResourceLabel resource={option.value} />}
            onChange={(option) => setResource(option?.value)}
          />
        </Div>
        <Input
          placeholder="Value"
          aria-label="Value"
          value={value}
          onChange={(typed) => setValue(typed.slice(0, longestValue))}
          onKeyDown={press}
        />
        <Button
          primary
          round
          aria-label="Set Quota"
          $tooltip="Set Quota"
          $onClick={set}
          $style={{ padding: 8 }}
        >
          {isSet ? <EditIcon $size="m" /> : <AddIcon $size="m" />}
        </Button>
      </Div>
    </Field>
  );
};

const QuotaForm = ({
  clusterId,
  close,
}: {
  readonly clusterId: string;
  readonly close: () => void;
}) => {
  const di = useDi();
  const [typedName, setName] = useState("");
  const [namespace, setNamespace] = useState(defaultNamespace);
  const [quotas, setQuotas] = useState<Quotas>({});
  // Creating is enabled by this trimmed name, so one made up of spaces is not enough.
  const name = typedName.trim();
  // Works from the current map, so that updates made before the next render don't overwrite each
  // other.
  const setQuota = (resource: string, value: string) =>
    setQuotas((current) => ({ ...current, [resource]: value }));
  // Goes through the known resources instead of the map, which fixes the order. With "count/pods"
  // set to "5" and then "limits.cpu" to "2", the result is "limits.cpu" first and "count/pods"
  // second.
  const entries = resources.flatMap((resource) => {
    const value = quotas[resource] ?? "";

    // An empty array adds nothing to the flattened result, which is how blank values drop out.
    return value.trim() ? [[resource, value] as const] : [];
  });

  return (
    <CreateForm
      clusterId={clusterId}
      title="Create ResourceQuota"
      purpose="creating ResourceQuota"
      isComplete={name !== "" && namespace !== ""}
      close={close}
      submit={async () => {
        const store = await di.inject(resourceQuotaStoreInjectionToken, { clusterId });
        // With no limits set, "hard" is an empty object; the form asks only for a name and a
        // namespace.
        await store.create({ name, namespace }, { spec: { hard: Object.fromEntries(entries) } });

        // No object is handed back, so the form closes without showing details.
        return undefined;
      }}
    >
      <NameField
        label="ResourceQuota Name *"
        placeholder="Enter a name"
        name={typedName}
        setName={(typed) => setName(typed.toLowerCase())}
      />
      <NamespaceField clusterId={clusterId} namespace={namespace} setNamespace={setNamespace} />
      <QuotaFields quotas={quotas} setQuota={setQuota} />
      {entries.map(([resource, value]) => (
        <Div key={resource} $flex={{ verticalAlign: "center", gap: "s" }}>
          <Span $flexChild>{resource}</Span>
          <Span>{value}</Span>
          <PlainElement
            aria-label={`Clear ${resource}`}
            $interactive
            $onClick={() => setQuota(resource, "")}
          >
            <ClearIcon $size="m" />
          </PlainElement>
        </Div>
      ))}
    </CreateForm>
  );
};

export const addQuotaDialog = declareDialog({
  id: "add-quota-dialog",
  openInjectionToken: openAddQuotaDialogInjectionToken,
  Content: QuotaForm,
  wide: true,
});
