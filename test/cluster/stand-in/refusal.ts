/** The answer of a cluster that does not do what it is asked for: a `Status` object. */
export class Refusal extends Error {
  /**
   * The HTTP status code, which the body repeats.
   */
  readonly code: number;
  readonly reason: string;
  readonly details: object;

  constructor(code: number, reason: string, message: string, details: object = {}) {
    super(message);
    this.code = code;
    this.reason = reason;
    this.details = details;
  }

  /**
   * Built anew at each reading, in the shape in which Kubernetes clients expect failures. The
   * message is the one that `Error` holds.
   */
  get status() {
    return {
      kind: "Status",
      apiVersion: "v1",
      metadata: {},
      status: "Failure",
      message: this.message,
      reason: this.reason,
      details: this.details,
      code: this.code,
    };
  }
}

type Named = { readonly group: string; readonly plural: string; readonly kind: string };

/** "deployments.apps", as messages name a resource. */
export const getQualifiedName = ({ plural, group }: Named) =>
  group ? `${plural}.${group}` : plural;

export const badRequest = (message: string) => new Refusal(400, "BadRequest", message);

export const unknownResource = () =>
  new Refusal(404, "NotFound", "the server could not find the requested resource");

/**
 * `details.kind` holds the plural here, as in Kubernetes itself. For core resources the empty
 * group spreads to nothing, so the field is absent rather than empty.
 */
export const notFound = (resource: Named, name: string) =>
  new Refusal(404, "NotFound", `${getQualifiedName(resource)} "${name}" not found`, {
    name,
    ...(resource.group && { group: resource.group }),
    kind: resource.plural,
  });

export const conflict = (resource: Named, name: string, message: string) =>
  new Refusal(
    409,
    "Conflict",
    `Operation cannot be fulfilled on ${getQualifiedName(resource)} "${name}": ${message}`,
    { name, ...(resource.group && { group: resource.group }), kind: resource.plural },
  );

export type Cause = { readonly reason: string; readonly field: string; readonly message: string };

/**
 * Several causes are put in brackets, a single one stands alone: `Deployment.apps "web" is
 * invalid: [a: wrong, b: missing]`, but `Service "web" is invalid: a: wrong`. Unlike in the
 * refusals above, `details.kind` is the real kind, and the causes are also passed on one by one.
 */
export const invalid = (resource: Named, name: string, causes: readonly Cause[]) => {
  const complaints = causes.map(({ field, message }) => `${field}: ${message}`);

  return new Refusal(
    422,
    "Invalid",
    `${resource.kind}${resource.group && `.${resource.group}`} "${name}" is invalid: ${
      complaints.length > 1 ? `[${complaints.join(", ")}]` : complaints.join()
    }`,
    {
      name,
      ...(resource.group && { group: resource.group }),
      kind: resource.kind,
      causes,
    },
  );
};
