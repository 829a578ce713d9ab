/*
 * Builds the dialogs whose objects need no more than a name and perhaps a namespace. A factory
 * takes the texts, the store and a few switches, and returns a form component, which is then
 * declared as a dialog with its opener. On submit the form asks the store of its cluster to create
 * the object, and what it returns decides whether details are shown afterwards.
 */
import { useState } from "react";
import { useDi } from "#core/container/components/use-inject.ts";
import type { InjectionToken } from "#core/container/injection-token.ts";
import type { MaybePromise } from "#core/utilities/values/types.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import { clusterRoleStoreInjectionToken } from "#kube/kinds/cluster-role/cluster-role.ts";
import { namespaceStoreInjectionToken } from "#kube/kinds/namespace/namespace.ts";
import { roleStoreInjectionToken } from "#kube/kinds/role/role.ts";
import { serviceAccountStoreInjectionToken } from "#kube/kinds/service-account/service-account.ts";
import type { BaseKubeObjectStore } from "#kube/stores/base-store.ts";
import type { StoreParameter } from "#kube/stores/contracts.ts";
import {
  openAddClusterRoleDialogInjectionToken,
  openAddNamespaceDialogInjectionToken,
  openAddRoleDialogInjectionToken,
  openCreateServiceAccountDialogInjectionToken,
} from "../contracts.ts";
import { CreateForm } from "./create-form.tsx";
import { declareDialog } from "./declare-dialog.tsx";
import { defaultNamespace, NameField, NamespaceField } from "./fields.tsx";

// Dialogs for objects that begin with nothing but a name

type Options = {
  readonly title: string;
  /**
   * Completes the message for a failure, as in "Unknown error occurred while creating role".
   */
  readonly purpose: string;
  readonly label: string;
  readonly placeholder: string;
  /**
   * The store is looked up per cluster and may come as a promise, hence the await on submit.
   */
  readonly storeInjectionToken: InjectionToken<
    MaybePromise<BaseKubeObjectStore<KubeObject>>,
    StoreParameter
  >;
  /**
   * Adds the namespace field and sends its value along; without it the request holds only the
   * name.
   */
  readonly isNamespaced?: boolean;
  /** Roles may be called as users like. */
  readonly hasFreeName?: boolean;
  /**
   * Details are shown unless this is false.
   */
  readonly showsDetails?: boolean;
};

/**
 * Call this once per dialog, outside of rendering. Each call makes a new component type, and React
 * would discard what was typed if the type changed between renders.
 */
const getContent =
  ({
    title,
    purpose,
    label,
    placeholder,
    storeInjectionToken,
    isNamespaced = false,
    hasFreeName = false,
    showsDetails = true,
  }: Options) =>
  ({ clusterId, close }: { readonly clusterId: string; readonly close: () => void }) => {
    const di = useDi();
    const [typedName, setName] = useState("");
    // Kept even for kinds without a namespace, since hooks must run on each render; it is then
    // left out of the request.
    const [namespace, setNamespace] = useState(defaultNamespace);
    // The field keeps the text as entered, while the request gets this name. "Team-A " is held as
    // "team-a " and sent as "team-a"; with a free name, "Team-A " stays as it is.
    const name = hasFreeName ? typedName : typedName.trim();

    return (
      <CreateForm
        clusterId={clusterId}
        title={title}
        purpose={purpose}
        close={close}
        submit={async () => {
          // Looked up only on submit. A failure here or in the creation rejects the promise, so
          // the form reports it and stays open with its entries.
          const store = await di.inject(storeInjectionToken, { clusterId });
          const created = await store.create(isNamespaced ? { name, namespace } : { name });

          // Undefined makes the form close without opening details.
          return showsDetails ? created : undefined;
        }}
      >
        <NameField
          label={label}
          placeholder={placeholder}
          isSystemName={!hasFreeName}
          name={typedName}
          setName={(typed) => setName(hasFreeName ? typed : typed.toLowerCase())}
        />
        {isNamespaced && (
          <NamespaceField clusterId={clusterId} namespace={namespace} setNamespace={setNamespace} />
        )}
      </CreateForm>
    );
  };

/**
 * The one dialog here that shows no details after creating its object.
 */
export const addNamespaceDialog = declareDialog({
  id: "add-namespace-dialog",
  openInjectionToken: openAddNamespaceDialogInjectionToken,
  Content: getContent({
    title: "Create Namespace",
    purpose: "creating the namespace",
    label: "Name *",
    placeholder: "namespace",
    storeInjectionToken: namespaceStoreInjectionToken,
    showsDetails: false,
  }),
});

/**
 * Cluster roles belong to no namespace, so that switch stays off, while capitals in the name are
 * kept.
 */
export const addClusterRoleDialog = declareDialog({
  id: "add-cluster-role-dialog",
  openInjectionToken: openAddClusterRoleDialogInjectionToken,
  Content: getContent({
    title: "Create ClusterRole",
    purpose: "creating the role",
    label: "ClusterRole Name *",
    placeholder: "Name",
    storeInjectionToken: clusterRoleStoreInjectionToken,
    hasFreeName: true,
  }),
});

/**
 * Differs from the dialog for cluster roles in that a namespace is chosen and sent too.
 */
export const addRoleDialog = declareDialog({
  id: "add-role-dialog",
  openInjectionToken: openAddRoleDialogInjectionToken,
  Content: getContent({
    title: "Create Role",
    purpose: "creating role",
    label: "Role Name *",
    placeholder: "Name",
    storeInjectionToken: roleStoreInjectionToken,
    isNamespaced: true,
    hasFreeName: true,
  }),
});

/**
 * Has a namespace like a role, but its name is lower-cased, trimmed and validated.
 */
export const createServiceAccountDialog = declareDialog({
  id: "create-service-account-dialog",
  openInjectionToken: openCreateServiceAccountDialogInjectionToken,
  Content: getContent({
    title: "Create Service Account",
    purpose: "creating service account",
    label: "Account Name *",
    placeholder: "Enter a name",
    storeInjectionToken: serviceAccountStoreInjectionToken,
    isNamespaced: true,
  }),
});
