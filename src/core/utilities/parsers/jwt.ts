import { isObject } from "#core/utilities/values/defined.ts";
import { base64 } from "./base64.ts";

type Payload = Readonly<Record<string, unknown>>;

/** Reads what a token claims. Whether that is true, its signature would tell, which nobody looks at here. */
export const decodeJwt = <Claims extends Payload = Payload>(token: string): Claims => {
  const [, payload, signature] = token.split(".");

  if (!payload || signature === undefined) {
    throw new Error("The text is not a JWT");
  }

  const claims: unknown = JSON.parse(
    base64.decode(payload.replaceAll("-", "+").replaceAll("_", "/")),
  );

  if (!isObject(claims)) {
    throw new Error("The JWT claims nothing");
  }

  return claims as Claims;
};
