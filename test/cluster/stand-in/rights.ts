/*
 * Decides by role-based access control whether a user may do something. For each question the
 * bindings that name the user are read from the store, their roles are turned into rules, and one
 * matching rule is enough. Rules can only grant, so whatever no rule covers is refused. Nothing is
 * cached: a changed role or binding counts from the next question on.
 */
import { Refusal } from "./refusal.ts";
import type { Store, StoredObject } from "./store.ts";

export type User = { readonly name: string; readonly groups: readonly string[] };

export type Action = {
  readonly verb: string;
  /** What it is about: a resource (with its sub-resource, as "pods/log"), or a path. */
  readonly group?: string;
  readonly resource?: string;
  readonly namespace?: string | undefined;
  readonly name?: string | undefined;
  /**
   * If set, only the verb and this path are compared, and the resource fields are ignored.
   */
  readonly path?: string;
};

export type Rule = {
  readonly verbs: readonly string[];
  readonly apiGroups?: readonly string[];
  readonly resources?: readonly string[];
  /**
   * Missing or empty means every name.
   */
  readonly resourceNames?: readonly string[];
  readonly nonResourceURLs?: readonly string[];
};

const rbac = "rbac.authorization.k8s.io";

/**
 * Kinds other than Group and User are taken for service accounts: `ci` in the namespace `data` is
 * the user "system:serviceaccount:data:ci".
 */
const isSubject = (
  { kind, name, namespace }: { kind: string; name: string; namespace?: string },
  user: User,
) =>
  kind === "Group"
    ? user.groups.includes(name)
    : user.name === (kind === "User" ? name : `system:serviceaccount:${namespace}:${name}`);

const includes = (values: readonly string[] | undefined, value: string) =>
  values?.includes("*") || values?.includes(value);

const allows = (rule: Rule, { verb, group, resource = "", name, path }: Action) => {
  if (!includes(rule.verbs, verb)) {
    return false;
  }

  // "/healthz*" covers everything that begins with "/healthz", and a lone "*" covers every path.
  // Without a star, the path has to be equal.
  if (path !== undefined) {
    return rule.nonResourceURLs?.some((url) =>
      url.endsWith("*") ? path.startsWith(url.slice(0, -1)) : path === url,
    );
  }

  const [, subresource] = resource.split("/");

  return (
    includes(rule.apiGroups, group ?? "") &&
    (includes(rule.resources, resource) ||
      (subresource && rule.resources?.includes(`*/${subresource}`))) &&
    (!rule.resourceNames?.length || rule.resourceNames.includes(name ?? ""))
  );
};

/** Who may do what, by the roles and bindings that are stored in the cluster. */
export const createRights = (store: Store) => {
  const getBound = (bindings: readonly StoredObject[], user: User): readonly Rule[] =>
    bindings
      .filter(({ subjects = [] }) =>
        subjects.some((subject: Parameters<typeof isSubject>[0]) => isSubject(subject, user)),
      )
      .flatMap(({ roleRef, metadata }) => {
        // A role binding may point to a cluster role, whose rules then hold only in the namespace
        // of the binding.
        const role =
          roleRef.kind === "ClusterRole"
            ? store.get(`${rbac}/clusterroles`, undefined, roleRef.name)
            : store.get(`${rbac}/roles`, metadata.namespace, roleRef.name);

        // A binding whose role doesn't exist grants nothing, but isn't an error.
        return role?.rules ?? [];
      });

  // Without a namespace only cluster role bindings count, so a role binding can't allow a request
  // across all namespaces.
  const getRules = (user: User, namespace?: string): readonly Rule[] => [
    ...getBound(store.list(`${rbac}/clusterrolebindings`), user),
    ...(namespace ? getBound(store.list(`${rbac}/rolebindings`, namespace), user) : []),
  ];

  // Members of this group pass without any binding.
  const isAllowed = (user: User, action: Action) =>
    user.groups.includes("system:masters") ||
    getRules(user, action.namespace).some((rule) => allows(rule, action));

  return {
    getRules,
    isAllowed,
    require: (user: User, action: Action) => {
      if (isAllowed(user, action)) {
        return;
      }

      const { verb, group = "", resource = "", namespace, name, path } = action;

      if (path !== undefined) {
        throw new Refusal(
          403,
          "Forbidden",
          `forbidden: User "${user.name}" cannot ${verb} path "${path}"`,
        );
      }

      // The message begins with the bare resource but names the sub-resource later: `pods "web" is
      // forbidden: User "ci" cannot get resource "pods/log" in API group ""`, followed by the
      // scope.
      const [plural] = resource.split("/");
      const scope = namespace ? `in the namespace "${namespace}"` : "at the cluster scope";

      throw new Refusal(
        403,
        "Forbidden",
        `${plural}${group && `.${group}`} ${name ? `"${name}" ` : ""}is forbidden: User "${user.name}" cannot ${verb} resource "${resource}" in API group "${group}" ${scope}`,
        { ...(name && { name }), ...(group && { group }), kind: plural },
      );
    },
  };
};

export type Rights = ReturnType<typeof createRights>;
