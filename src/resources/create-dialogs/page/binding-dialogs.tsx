/*
 * Provides the dialogs that create or edit role bindings and cluster role bindings. Both get their
 * stores by injection, keep those with roles and service accounts current through useStores, and
 * render the same BindingForm with their own binding store and list of roles. The form holds the
 * user's choices in local state until it is submitted. Whether a binding is given decides between
 * editing and creating, and editing changes only the subjects.
 */
import { uniqBy } from "es-toolkit";
import type { RoleRef, Subject } from "kubernetes-types/rbac/v1.d.ts";
import { observer } from "mobx-react";
import { useEffect, useId, useState } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import { type Binding, updateSubjects } from "#kube/kinds/binding/binding.ts";
import { clusterRoleStoreInjectionToken } from "#kube/kinds/cluster-role/cluster-role.ts";
import { clusterRoleBindingStoreInjectionToken } from "#kube/kinds/cluster-role-binding/cluster-role-binding.ts";
import { roleStoreInjectionToken } from "#kube/kinds/role/role.ts";
import { roleBindingStoreInjectionToken } from "#kube/kinds/role-binding/role-binding.ts";
import { serviceAccountStoreInjectionToken } from "#kube/kinds/service-account/service-account.ts";
import { allNamespacesInjectionToken, type ClusterTab } from "#kube/namespaces/contracts.ts";
import type { BaseKubeObjectStore } from "#kube/stores/base-store.ts";
import { subscribeStoresInjectionToken } from "#kube/stores/contracts.ts";
import { Icon } from "#ui/components/icons/icon.tsx";
import { Input } from "#ui/components/inputs/input.tsx";
import { Select } from "#ui/components/select/select.tsx";
import { Span } from "#ui/elements/elements.ts";
import {
  openClusterRoleBindingDialogInjectionToken,
  openRoleBindingDialogInjectionToken,
} from "../contracts.ts";
import { CreateForm } from "./create-form.tsx";
import { declareDialog } from "./declare-dialog.tsx";
import { defaultNamespace, Field, NamespaceField } from "./fields.tsx";
import { SubjectFields } from "./subject-fields.tsx";

/**
 * The part of a role reference that the form needs to tell roles apart and to show them.
 */
type Role = Pick<RoleRef, "kind" | "name">;

type Props = ClusterTab & {
  readonly close: () => void;
  readonly store: BaseKubeObjectStore<Binding>;
  /** The one to edit. A new one is created without it. */
  readonly binding?: Binding | undefined;
  /** Those that can be bound in a namespace. */
  readonly getRoles: (namespace: string) => readonly Role[];
  /**
   * True for role bindings: the form then asks for a namespace when creating, and shows the kind
   * beside the name of a role.
   */
  readonly isNamespaced: boolean;
};

/**
 * A Role and a ClusterRole may share a name, so the kind is in the key: Role/view and
 * ClusterRole/view are two options.
 */
const toKey = ({ kind, name }: Role) => `${kind}/${name}`;

const toRole = ({ kind, metadata: { name } }: KubeObject): Role => ({ kind, name });

/** Keeps stores current in all namespaces, whichever of them the user looks at. */
const useStores = (clusterId: string, stores: readonly BaseKubeObjectStore[]) => {
  const subscribeStores = useInject(subscribeStoresInjectionToken, { clusterId });
  const namespaces = useInject(allNamespacesInjectionToken, clusterId);

  // The stores are left out of the dependencies because the callers build a new array at each
  // render, which would end and renew the subscription each time. A change of the namespaces does
  // renew it.
  useEffect(() => {
    const unsubscribe = subscribeStores(stores, { namespaces });

    return () => void unsubscribe();
  }, [subscribeStores, namespaces]);
};

const BindingForm = observer(
  ({ clusterId, close, store, binding, getRoles, isNamespaced }: Props) => {
    const ids = { role: useId(), name: useId() };
    const serviceAccountStore = useInject(serviceAccountStoreInjectionToken, { clusterId });
    // Initial values count only for the first render, so a later change to the binding does not
    // overwrite what the user has entered.
    const [role, setRole] = useState<Role | undefined>(binding?.roleRef);
    const [name, setName] = useState(binding?.getName() ?? "");
    const [namespace, setNamespace] = useState(binding?.getNs() ?? defaultNamespace);
    const [subjects, setSubjects] = useState<readonly Subject[]>(binding?.getSubjects() ?? []);
    const { kind } = store.api;
    // The chosen role comes first, so that it can be shown even while getRoles does not give it.
    // Of equal keys uniqBy keeps the first, so the role is not listed twice.
    const roles = uniqBy([...(role ? [role] : []), ...getRoles(namespace)], toKey);

    const chooseRole = (chosen: Role | undefined) => {
      // The name follows the role until the user has given another.
      if (!role || name === role.name) {
        // The role compared with is still the former one. After "view", choosing "edit" turns the
        // name "view" into "edit", while a name such as "team-view" stays.
        setName(chosen?.name ?? "");
      }

      setRole(chosen);
    };

    // Kubernetes does not let the roleRef of a binding change, so an edit sends only the subjects,
    // and the fields for role and name are disabled then.
    return (
      <CreateForm
        clusterId={clusterId}
        title={`${binding ? "Edit" : "Add"} ${kind}`}
        submitLabel={binding ? "Update" : "Create"}
        purpose={`${binding ? "editing the" : "creating a"} ${kind}`}
        isComplete={role !== undefined && name.trim() !== "" && subjects.length > 0}
        close={close}
        submit={() =>
          binding
            ? updateSubjects(store, binding, subjects)
            : store.create(isNamespaced ? { name, namespace } : { name }, {
                subjects,
                roleRef: role,
              })
        }
      >
        {isNamespaced && !binding && (
          <NamespaceField
            clusterId={clusterId}
            namespace={namespace}
            setNamespace={(chosen) => {
              setNamespace(chosen);

              // A Role can be bound only in its own namespace, so it is dropped when the namespace
              // changes, along with a name that followed it. A ClusterRole fits any namespace and
              // stays.
              if (role?.kind === "Role") {
                chooseRole(undefined);
              }
            }}
          />
        )}
        <Field
          label={isNamespaced ? "Role Reference" : "Cluster Role Reference"}
          htmlFor={ids.role}
        >
          <Select
            id={ids.role}
            autoFocus={!binding}
            isDisabled={binding !== undefined}
            placeholder={isNamespaced ? "Select role ..." : "Select cluster role ..."}
            options={roles.map((value) => ({
              value: toKey(value),
              label: value.name,
              role: value,
            }))}
            value={role && toKey(role)}
            formatOptionLabel={(option) => (
              <Span $flex={{ verticalAlign: "center", gap: "xs" }}>
                <Icon small material="people" />
                {option.label}
                {isNamespaced && <Span $color="textMuted">{option.role.kind}</Span>}
              </Span>
            )}
            onChange={(option) => chooseRole(option?.role)}
          />
        </Field>
        <Field label="Binding Name" htmlFor={ids.name}>
          <Input
            id={ids.name}
            disabled={binding !== undefined}
            placeholder={`Name of ${kind} ...`}
            value={name}
            onChange={setName}
          />
        </Field>
        <SubjectFields
          subjects={subjects}
          setSubjects={setSubjects}
          serviceAccounts={serviceAccountStore.items}
        />
      </CreateForm>
    );
  },
);

export const clusterRoleBindingDialog = declareDialog({
  id: "cluster-role-binding-dialog",
  openInjectionToken: openClusterRoleBindingDialogInjectionToken,
  wide: true,
  // The binding is taken out of the parameters because the form knows it under another name; the
  // rest is passed on.
  Content: ({ clusterRoleBinding, ...props }) => {
    const { clusterId } = props;
    const store = useInject(clusterRoleBindingStoreInjectionToken, { clusterId });
    const clusterRoleStore = useInject(clusterRoleStoreInjectionToken, { clusterId });
    const serviceAccountStore = useInject(serviceAccountStoreInjectionToken, { clusterId });
    // The binding store is not among these: the form only writes through it, while roles and
    // service accounts are offered for choice.
    useStores(clusterId, [clusterRoleStore, serviceAccountStore]);

    return (
      <BindingForm
        {...props}
        store={store}
        binding={clusterRoleBinding}
        isNamespaced={false}
        getRoles={() => clusterRoleStore.items.map(toRole)}
      />
    );
  },
});

export const roleBindingDialog = declareDialog({
  id: "role-binding-dialog",
  openInjectionToken: openRoleBindingDialogInjectionToken,
  wide: true,
  Content: ({ roleBinding, ...props }) => {
    const { clusterId } = props;
    const store = useInject(roleBindingStoreInjectionToken, { clusterId });
    const clusterRoleStore = useInject(clusterRoleStoreInjectionToken, { clusterId });
    const roleStore = useInject(roleStoreInjectionToken, { clusterId });
    const serviceAccountStore = useInject(serviceAccountStoreInjectionToken, { clusterId });
    useStores(clusterId, [clusterRoleStore, roleStore, serviceAccountStore]);

    // A role binding can refer to a Role of its own namespace or to a ClusterRole, so the list
    // depends on the namespace chosen in the form. With "default" chosen, Roles of other
    // namespaces are left out, while the cluster roles stay.
    return (
      <BindingForm
        {...props}
        store={store}
        binding={roleBinding}
        isNamespaced
        getRoles={(namespace) => [
          ...roleStore.items.filter((role) => role.getNs() === namespace).map(toRole),
          ...clusterRoleStore.items.map(toRole),
        ]}
      />
    );
  },
});
