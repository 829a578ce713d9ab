/*
 * Creates secrets from rows of names and values, grouped into annotations, labels and data. Each
 * type of secret has its own draft of observable rows, which the row components change in place;
 * the form itself keeps only the name, the namespace and the selected type. On submit the draft of
 * the selected type alone is turned into plain records and sent.
 */
import { upperFirst } from "es-toolkit";
import { type IObservableArray, observable, runInAction } from "mobx";
import { observer } from "mobx-react";
import { useId, useState } from "react";
import { useDi } from "#core/container/components/use-inject.ts";
import { base64 } from "#core/utilities/parsers/base64.ts";
import {
  getHumanReadableSecretType,
  secretStoreInjectionToken,
} from "#kube/kinds/secret/secret.ts";
import { Icon } from "#ui/components/icons/icon.tsx";
import { Input } from "#ui/components/inputs/input.tsx";
import { Heading } from "#ui/components/layout/headings.tsx";
import { Select } from "#ui/components/select/select.tsx";
import { Div } from "#ui/elements/elements.ts";
import { openAddSecretDialogInjectionToken } from "../contracts.ts";
import { CreateForm } from "./create-form.tsx";
import { declareDialog } from "./declare-dialog.tsx";
import { defaultNamespace, Field, NameField, NamespaceField } from "./fields.tsx";

type Row = {
  key: string;
  value: string;
  /** Belongs to the type of the secret, and needs a value. */
  readonly isRequired: boolean;
};

/**
 * The type selected at first, and the one that a cleared selection returns to.
 */
const opaque = "Opaque";
const serviceAccountToken = "kubernetes.io/service-account-token";
/**
 * Gives the order of the sections on screen and, with a capital first letter, their titles. A
 * section added here must also be filled in the draft and named in the request, which lists each
 * one by itself.
 */
const sections = ["annotations", "labels", "data"] as const;

type SecretDraft = Readonly<Record<(typeof sections)[number], IObservableArray<Row>>>;

/**
 * The arrays are deeply observable, so rows pushed later become observable too and an edit redraws
 * the fields that read it. Required keys start as rows with an empty value.
 */
const createDraft = (requiredAnnotations: readonly string[] = []): SecretDraft => ({
  annotations: observable.array(
    requiredAnnotations.map((key) => ({ key, value: "", isRequired: true })),
  ),
  labels: observable.array(),
  data: observable.array(),
});

/** What is entered for one type stays there while the user looks at another. */
const createDrafts = (): Readonly<Record<string, SecretDraft>> => ({
  [opaque]: createDraft(),
  [serviceAccountToken]: createDraft([
    "kubernetes.io/service-account.name",
    "kubernetes.io/service-account.uid",
  ]),
});

/**
 * Rows without a value are left out, and of rows with the same key the last one wins: a=1, b= and
 * a=2 give only a=2. The conversion applies to values, never to keys.
 */
const toRecord = (rows: readonly Row[], convert = (value: string) => value) =>
  Object.fromEntries(
    rows.filter(({ value }) => value !== "").map(({ key, value }) => [key, convert(value)]),
  );

/**
 * Writes each change straight into the row, inside an action. In a required row the name is
 * read-only and skipped by Tab, the value must be filled in, and the remove button is disabled.
 */
const RowFields = observer(
  ({ row, remove }: { readonly row: Row; readonly remove: () => void }) => (
    <Div $flex={{ gap: "xs", verticalAlign: "top" }}>
      <Input
        placeholder="Name"
        aria-label="Name"
        title={row.key}
        value={row.key}
        onChange={(key) => runInAction(() => Object.assign(row, { key }))}
        {...(row.isRequired && { readOnly: true, tabIndex: -1 })}
      />
      <Input
        multiLine
        maxRows={5}
        placeholder="Value"
        aria-label="Value"
        required={row.isRequired}
        value={row.value}
        onChange={(value) => runInAction(() => Object.assign(row, { value }))}
      />
      <Icon
        small
        material="remove_circle_outline"
        aria-label="Remove field"
        $enabled={!row.isRequired}
        $tooltip={row.isRequired ? "Required field" : "Remove field"}
        onClick={remove}
        $style={{ marginTop: 7 }}
      />
    </Div>
  ),
);

/**
 * Reads the array as an observer, so adding or removing a row redraws the section. Rows are keyed
 * by position because their names may be empty or repeated; the inputs take their text from the
 * row, so it stays right when positions shift.
 */
const Rows = observer(
  ({ title, rows }: { readonly title: string; readonly rows: IObservableArray<Row> }) => (
    <Div $flex={{ direction: "vertical", gap: "xs" }}>
      <Heading.Subsection $flex={{ verticalAlign: "center", gap: "xs" }}>
        {title}
        <Icon
          small
          material="add_circle_outline"
          aria-label={`Add to ${title}`}
          $tooltip="Add field"
          onClick={() => runInAction(() => rows.push({ key: "", value: "", isRequired: false }))}
        />
      </Heading.Subsection>
      {rows.map((row, index) => (
        <RowFields
          key={String(index)}
          row={row}
          remove={() => runInAction(() => rows.remove(row))}
        />
      ))}
    </Div>
  ),
);

/**
 * Needs no observer of its own: it only hands the arrays to the sections, which do the tracking,
 * and reads the rows at the moment of submitting.
 */
const SecretForm = ({
  clusterId,
  close,
}: {
  readonly clusterId: string;
  readonly close: () => void;
}) => {
  const di = useDi();
  const typeId = useId();
  const [name, setName] = useState("");
  const [namespace, setNamespace] = useState(defaultNamespace);
  // Selects the draft and is part of each section's key, so changing it mounts the sections afresh
  // with the other rows.
  const [type, setType] = useState(opaque);
  // The function is passed, not called, so React makes the drafts once for as long as the form is
  // mounted. They are changed in place, hence no setter.
  const [drafts] = useState(createDrafts);
  // The options are the keys of the drafts, so a type picked there has one. The fallback would be
  // a new, empty draft on each render.
  const draft = drafts[type] ?? createDraft();

  return (
    <CreateForm
      clusterId={clusterId}
      title="Create Secret"
      purpose="creating a Secret"
      close={close}
      submit={async () => {
        const store = await di.inject(secretStoreInjectionToken, { clusterId });

        // The created object is returned so that its details open. Values under "data" are encoded
        // because Kubernetes expects base64 there, while annotations and labels are sent as plain
        // text.
        return store.create(
          { name: name.trim(), namespace },
          {
            type,
            data: toRecord(draft.data, base64.encode),
            metadata: { annotations: toRecord(draft.annotations), labels: toRecord(draft.labels) },
          },
        );
      }}
    >
      <NameField label="Secret name *" placeholder="Name" name={name} setName={setName} />
      <Div $flex={{ gap: "m" }}>
        <NamespaceField clusterId={clusterId} namespace={namespace} setNamespace={setNamespace} />
        <Field label="Secret type" htmlFor={typeId}>
          <Select
            id={typeId}
            options={Object.keys(drafts).map((value) => ({
              value,
              label: getHumanReadableSecretType(value) ?? value,
            }))}
            value={type}
            onChange={(option) => setType(option?.value ?? opaque)}
          />
        </Field>
      </Div>
      {sections.map((section) => (
        <Rows key={`${type} ${section}`} title={upperFirst(section)} rows={draft[section]} />
      ))}
    </CreateForm>
  );
};

/**
 * The form takes just the cluster id and the close function out of what the dialog passes on.
 */
export const addSecretDialog = declareDialog({
  id: "add-secret-dialog",
  openInjectionToken: openAddSecretDialogInjectionToken,
  Content: SecretForm,
  wide: true,
});
