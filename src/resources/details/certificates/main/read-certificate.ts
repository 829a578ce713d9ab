/*
 * Reads certificates with the X.509 parser of Node and copies the wanted fields into a plain
 * object.
 */
import { X509Certificate } from "node:crypto";
import { implement } from "#core/shared-functions/contracts.ts";
import { withTryForResult } from "#core/utilities/results/try-for-result.ts";
import { readCertificateInjectable } from "../contracts.ts";

export const readCertificateImplementation = implement(readCertificateInjectable, () =>
  withTryForResult(async (text: string) => {
    // The constructor throws on text that it cannot parse, so it has to stay inside the wrapped
    // function.
    const { subject, issuer, serialNumber, subjectAltName, validFrom, validTo } =
      new X509Certificate(text);

    return {
      subject,
      issuer,
      serialNumber,
      subjectAltName: subjectAltName ?? "",
      validFrom,
      validTo,
    };
  }),
);
