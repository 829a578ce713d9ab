import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { describeFailure } from "#kube/api/kube-status.ts";
import type { Access } from "./access.ts";

export const badRequest = 400;
export const unauthorized = 401;

/** Why a request has got no answer of the cluster. */
export class Failure extends Error {
  readonly code: number;

  constructor(code: number, cause: unknown) {
    super(formatUnknownError(cause), { cause });
    this.code = code;
  }

  /** In the form of a cluster's own failures. */
  describe(): string {
    return describeFailure(this.code, this.message);
  }
}

export const toFailure = (error: unknown, access: Access | undefined): Failure =>
  error instanceof Failure
    ? error
    : new Failure(502, new Error(`Could not reach ${access?.server.origin}`, { cause: error }));
