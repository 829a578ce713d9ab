/*
 * Shows the environment of one container as an expandable row, with entries from `env` first and
 * those from `envFrom` after them. An effect loads the config maps and secrets that are needed to
 * list variables into their stores. The component is an observer, so it first renders with
 * whatever the stores hold and renders again as objects arrive. Values of secrets are not rendered
 * here: each is handed to `SecretValue` as a name and a key.
 */
import { uniq } from "es-toolkit";
import type { Container, EnvVar } from "kubernetes-types/core/v1.d.ts";
import { observer } from "mobx-react";
import { type ReactNode, useEffect } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { configMapStoreInjectionToken } from "#kube/kinds/config-map/config-map.ts";
import { secretStoreInjectionToken } from "#kube/kinds/secret/secret.ts";
import type { BaseKubeObjectStore } from "#kube/stores/base-store.ts";
import { ExpandableDrawerItem } from "#ui/components/drawer/rows.tsx";
import { SecretValue } from "./secret-value.tsx";

/**
 * The id serves as the React key, since the same name can come from several sources.
 */
type Variable = { readonly id: string; readonly name: string; readonly value: ReactNode };

type Props = {
  readonly container: Container;
  readonly namespace: string | undefined;
  readonly clusterId: string;
  /**
   * Handed on to `SecretValue`, which compares it with the times at which the secret changed.
   */
  readonly podCreationTimestamp: string | undefined;
};

/** Loads the objects of some names into a store. */
const useLoaded = (
  store: BaseKubeObjectStore,
  namespace: string | undefined,
  names: readonly (string | undefined)[],
) => {
  const logError = useInject(logErrorInjectionToken);
  // The names that a template refers to may change while it is shown.
  const wanted = uniq(names).join(" ");

  // Joining the names gives the effect a string to compare by value, where a new array on every
  // render would start it again each time. `["a", undefined, "a"]` becomes "a ", which splits into
  // "a" and an empty piece that the filter drops. This relies on names of Kubernetes objects
  // having no spaces.
  useEffect(() => {
    for (const name of wanted.split(" ").filter(Boolean)) {
      // Each load catches its own error, so one missing object is logged and the others still
      // load.
      store
        .load({ name, namespace })
        .catch((error) => logError(`Failed to load ${store.api.kind} ${name}`, error));
    }
  }, [store, namespace, wanted, logError]);
};

/** The environment variables of a container, wherever their values come from. */
export const ContainerEnvironment = observer(
  ({ container, namespace, clusterId, podCreationTimestamp }: Props) => {
    const { env = [], envFrom = [] } = container;
    const configMaps = useInject(configMapStoreInjectionToken, { clusterId });
    const secrets = useInject(secretStoreInjectionToken, { clusterId });

    useLoaded(configMaps, namespace, [
      ...env.map(({ valueFrom }) => valueFrom?.configMapKeyRef?.name),
      ...envFrom.map(({ configMapRef }) => configMapRef?.name),
    ]);
    // Only secrets of `envFrom` are loaded, because their keys must be known before variables can
    // be listed. A `secretKeyRef` already tells its key.
    useLoaded(
      secrets,
      namespace,
      envFrom.map(({ secretRef }) => secretRef?.name),
    );

    const toSecretValue = (name: string, key: string) => (
      <SecretValue
        reference={{ name, key }}
        namespace={namespace}
        clusterId={clusterId}
        podCreationTimestamp={podCreationTimestamp}
      />
    );

    const getValue = ({ value, valueFrom }: EnvVar): ReactNode => {
      const { fieldRef, resourceFieldRef, secretKeyRef, configMapKeyRef } = valueFrom ?? {};

      // An empty text counts as no value here and falls through to the sources, so a variable with
      // neither ends as undefined and shows just its name.
      if (value) {
        return value;
      }

      if (fieldRef) {
        return `fieldRef(${fieldRef.apiVersion}:${fieldRef.fieldPath})`;
      }

      if (resourceFieldRef) {
        return `resourceFieldRef(${resourceFieldRef.resource})`;
      }

      if (secretKeyRef?.name) {
        return toSecretValue(secretKeyRef.name, secretKeyRef.key);
      }

      if (configMapKeyRef?.name) {
        // While the store lacks the config map, the reference is shown in place of the value. Once
        // it is there, a key that it lacks gives undefined.
        const configMap = configMaps.getByName(configMapKeyRef.name, namespace);

        return configMap
          ? configMap.data?.[configMapKeyRef.key]
          : `configMapKeyRef(${configMapKeyRef.name}${configMapKeyRef.key})`;
      }

      return undefined;
    };

    // `toSorted` makes a copy, so the container's own `env` keeps its order. The comparison goes
    // by code units, which puts "B" before "a", and entries with equal names stay in their given
    // order.
    const own = env
      .toSorted((one, other) => (one.name < other.name ? -1 : Number(one.name > other.name)))
      .map((variable): Variable => {
        const { name, valueFrom } = variable;

        return { id: `${name} ${JSON.stringify(valueFrom)}`, name, value: getValue(variable) };
      });

    // With the prefix "DB_", the key "HOST" of a config map "conf" becomes the name "DB_HOST" with
    // the id "DB_HOST conf".
    const included = envFrom.flatMap(({ prefix = "", configMapRef, secretRef }): Variable[] => {
      const toVariable =
        (source: string, toValue: (key: string, value: string) => ReactNode) =>
        ([key, value]: readonly [string, string]) => ({
          id: `${prefix}${key} ${source}`,
          name: `${prefix}${key}`,
          value: toValue(key, value),
        });

      if (configMapRef?.name) {
        // A config map that is not in the store yet adds no variables; they appear when it has
        // been loaded.
        const { data = {} } = configMaps.getByName(configMapRef.name, namespace) ?? {};

        return Object.entries(data).map(toVariable(configMapRef.name, (_, value) => value));
      }

      const name = secretRef?.name;
      const { data = {} } = (name && secrets.getByName(name, namespace)) || {};

      // Just the keys of the stored secret are used, so its encoded data does not reach the page
      // from here.
      return name
        ? Object.entries(data).map(toVariable(name, (key) => toSecretValue(name, key)))
        : [];
    });

    // Nothing is merged by name: a variable found in both lists gets two rows and counts twice.
    const variables = [...own, ...included];

    return (
      variables.length > 0 && (
        <ExpandableDrawerItem
          name="Environment"
          isExpandable={variables.length > 1}
          collapsedContent={`${variables.length} Environmental Variables`}
        >
          {variables.map(({ id, name, value }) => (
            <div key={id}>
              {name} : {value}
            </div>
          ))}
        </ExpandableDrawerItem>
      )
    );
  },
);
