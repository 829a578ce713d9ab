/*
 * Looks up SSO settings by handle, domain or URL, and fetches the link for connecting a provider.
 * The calls share the `noSSO` entry for 404 and add their own statuses; `sayingOr` supplies a text
 * where the platform may send none.
 */
import {
  BadRequestException,
  ForbiddenException,
  NotFoundException,
  UnauthorizedException,
  UnprocessableEntityException,
} from "#account/platform-errors/contracts.ts";
import { createService, get, saying } from "../requests.ts";
import { getMessage, type StatusMap } from "../throw-expected.ts";

type ExceptionClass = Parameters<typeof saying>[0];

/**
 * Takes the class and fallback first and the response later, so the result fits into an `errors`
 * map. The fallback replaces only a null or undefined message; an empty one is kept.
 */
const sayingOr =
  (Exception: ExceptionClass, fallback: string): StatusMap[number] =>
  (response) =>
    new Exception(getMessage(response) ?? fallback, response);

const noSSO = { 404: sayingOr(NotFoundException, "SSO not found") };

export class SSOService extends createService({
  getSSOByBusinessHandle: (handle: string) => ({
    ...get`/sso`,
    options: { params: { handle } },
    errors: { ...noSSO, 400: sayingOr(BadRequestException, "Handle is required") },
  }),
  // Uses the same path as `getSSOByBusinessHandle`; only the parameter's name tells the two
  // lookups apart.
  getSSOByDomain: (domain: string) => ({
    ...get`/sso`,
    options: { params: { domain } },
    errors: { ...noSSO, 400: sayingOr(BadRequestException, "Domain is required") },
  }),
  getRemoteOIODCConfiguration: (url: string) => ({
    ...get`/sso/configuration`,
    options: { params: { url } },
    errors: { ...noSSO, 422: saying(UnprocessableEntityException) },
  }),
  getSSOProviderConnectionLink: (provider: string, clientId: string) => ({
    ...get`/sso/account-link`,
    options: { params: { provider, clientId } },
    errors: {
      ...noSSO,
      403: saying(ForbiddenException),
      401: saying(UnauthorizedException),
      422: sayingOr(
        UnprocessableEntityException,
        `Failed to retrieve link for provider ${provider}`,
      ),
    },
  }),
}) {}
