/*
 * Handlers that answer questions about the asking user and issue tokens for service accounts. Each
 * one sends back the body it was given with a status added, and leaves the judging to the rights
 * and the keeping of tokens to the function passed in.
 */
import { answer, type Specialities } from "../call.ts";
import type { Action, Rights, User } from "../rights.ts";

type Attributes = {
  readonly verb?: string;
  readonly group?: string;
  readonly resource?: string;
  readonly subresource?: string;
  readonly namespace?: string;
  readonly name?: string;
  readonly path?: string;
};

/**
 * A subresource becomes part of the resource, so "pods" with "log" is asked as "pods/log". Without
 * a resource the key is left out altogether, as for a question about a path.
 */
const toAction = ({ verb = "", resource, subresource, ...rest }: Attributes): Action => ({
  verb,
  ...(resource && { resource: subresource ? `${resource}/${subresource}` : resource }),
  ...rest,
});

/** Tells users who they are and what they may do. Nothing of it is stored. */
export const createReviews = (
  rights: Rights,
  issueToken: (user: User) => string,
): Specialities => ({
  "authorization.k8s.io/selfsubjectaccessreviews": async ({ user, readBody, response }) => {
    const { spec = {}, ...review } = await readBody();
    // With neither kind of attributes, the question is about an empty verb.
    const attributes = spec.resourceAttributes ?? spec.nonResourceAttributes ?? {};
    const allowed = rights.isAllowed(user, toAction(attributes));
    answer(response, 201, { ...review, metadata: {}, spec, status: { allowed } });
  },
  "authorization.k8s.io/selfsubjectrulesreviews": async ({ user, readBody, response }) => {
    const { spec = {}, ...review } = await readBody();
    // A rule goes into the list whose field it has, resources or URLs.
    const rules = rights.getRules(user, spec.namespace);
    answer(response, 201, {
      ...review,
      metadata: {},
      spec: {},
      status: {
        resourceRules: rules.filter(({ resources }) => resources),
        nonResourceRules: rules.filter(({ nonResourceURLs }) => nonResourceURLs),
        incomplete: false,
      },
    });
  },
  "authentication.k8s.io/selfsubjectreviews": async ({ user, readBody, response }) => {
    const { name: username, groups } = user;
    // The body is spread first, so that a status sent along can't replace the real one.
    answer(response, 201, {
      ...(await readBody()),
      metadata: {},
      status: { userInfo: { username, groups } },
    });
  },
  "/serviceaccounts/token": async ({ namespace, name, readBody, response }) => {
    const request = await readBody();
    const seconds = request.spec?.expirationSeconds ?? 3_600;
    // The token stands for the account's user and groups: "ci" in "dev" becomes
    // system:serviceaccount:dev:ci, a name that role bindings can be matched against.
    const token = issueToken({
      name: `system:serviceaccount:${namespace}:${name}`,
      groups: [
        "system:serviceaccounts",
        `system:serviceaccounts:${namespace}`,
        "system:authenticated",
      ],
    });
    const expirationTimestamp = new Date(Date.now() + seconds * 1_000).toISOString();
    answer(response, 201, {
      ...request,
      metadata: { name, namespace },
      status: { token, expirationTimestamp },
    });
  },
});
