/*
 * Edits one flat list of RBAC subjects through two lists of typed names and one multi-select. No
 * copy of the list is kept here: each input picks its own subjects out of `subjects` by kind, and
 * hands a whole new list to `setSubjects`. Whatever an input doesn't show must therefore be
 * carried over in what it hands on, or a change of the users would drop the groups.
 */
import { uniqBy } from "es-toolkit";
import type { Subject } from "kubernetes-types/rbac/v1.d.ts";
import { useId } from "react";
import type { ServiceAccount } from "#kube/kinds/service-account/service-account.ts";
import { Icon } from "#ui/components/icons/icon.tsx";
import { EditableList } from "#ui/components/inputs/editable-list.tsx";
import { Select } from "#ui/components/select/select.tsx";
import { Div, Span } from "#ui/elements/elements.ts";
import { Field } from "./fields.tsx";

type Props = {
  readonly subjects: readonly Subject[];
  readonly setSubjects: (subjects: readonly Subject[]) => void;
  readonly serviceAccounts: readonly ServiceAccount[];
};

const isOfKind =
  (kind: string) =>
  (subject: Subject): boolean =>
    subject.kind === kind;

/**
 * The label is also the identity of a service account below: it is the key for dropping
 * duplicates, the value of an option and what a choice is looked up by. "web" in "shop" gives "web
 * (shop)", so it stays apart from "web" in another namespace.
 */
const getLabel = ({ name, namespace }: Subject) => (namespace ? `${name} (${namespace})` : name);

const NamesField = ({
  label,
  kind,
  placeholder,
  subjects,
  setSubjects,
}: Omit<Props, "serviceAccounts"> & {
  readonly label: string;
  readonly kind: string;
  readonly placeholder: string;
}) => {
  // Holds the very objects of `subjects`, in the order in which they are listed. Removal needs
  // both: the index of the list item finds the object here, and identity finds it in the full
  // list.
  const ofKind = subjects.filter(isOfKind(kind));

  return (
    <Field label={label}>
      <EditableList
        placeholder={placeholder}
        items={ofKind.map(({ name }) => name)}
        add={(name) => {
          // A name that is there already is ignored. Only subjects of this kind are compared, so a
          // user and a group may share a name.
          if (!ofKind.some((subject) => subject.name === name)) {
            setSubjects([...subjects, { kind, name }]);
          }
        }}
        remove={({ index }) => setSubjects(subjects.filter((subject) => subject !== ofKind[index]))}
      />
    </Field>
  );
};

/** Whom a role is bound to. Accounts that are bound, but not there, can be taken away as all others. */
export const SubjectFields = ({ subjects, setSubjects, serviceAccounts }: Props) => {
  const id = useId();
  const bound = subjects.filter(isOfKind("ServiceAccount"));
  // The bound accounts come first because `uniqBy` keeps the first of equal labels. With "a (x)"
  // bound, and "a (x)" and "b (x)" existing, two options remain, and the first is the bound
  // subject itself with all its fields.
  const accounts = uniqBy(
    [
      ...bound,
      ...serviceAccounts.map((account) => ({
        kind: "ServiceAccount",
        name: account.getName(),
        ...(account.getNs() && { namespace: account.getNs() }),
      })),
    ] as readonly Subject[],
    getLabel,
  );

  return (
    // Enter adds to the lists, and never sends the form.
    <Div
      $flex={{ direction: "vertical", gap: "m" }}
      onKeyDown={(event) => event.key === "Enter" && event.preventDefault()}
    >
      <Span $font={{ bold: "600", size: "l" }} $color="textHighlight">
        Binding targets
      </Span>
      <NamesField
        label="Users"
        kind="User"
        placeholder="Bind to User Account ..."
        {...{ subjects, setSubjects }}
      />
      <NamesField
        label="Groups"
        kind="Group"
        placeholder="Bind to User Group ..."
        {...{ subjects, setSubjects }}
      />
      <Field label="Service Accounts" htmlFor={id}>
        <Select
          id={id}
          isMulti
          closeMenuOnSelect={false}
          maxMenuHeight={200}
          placeholder="Select service accounts ..."
          options={accounts.map((account) => ({
            value: getLabel(account),
            label: getLabel(account),
          }))}
          value={bound.map(getLabel)}
          formatOptionLabel={({ label }) => (
            <Span $flex={{ verticalAlign: "center", gap: "xs" }}>
              <Icon small material="account_box" />
              {label}
            </Span>
          )}
          onChange={(options) => {
            const chosen = new Set(options.map(({ value }) => value));

            // Service accounts are taken from `accounts` in the order of the options, not in that
            // of the choice, and come before all other subjects. Users and groups keep their order
            // among themselves.
            setSubjects([
              ...accounts.filter((account) => chosen.has(getLabel(account))),
              ...subjects.filter((subject) => !isOfKind("ServiceAccount")(subject)),
            ]);
          }}
        />
      </Field>
    </Div>
  );
};
