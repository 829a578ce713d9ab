import {
  BadRequestException,
  ForbiddenException,
  OstrelSDKException,
  UnauthorizedException,
} from "#account/platform-errors/contracts.ts";
import { isErrorObject } from "#core/utilities/errors/errors.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import { isNumber, isString } from "#core/utilities/values/guards.ts";

type HttpAnswer = { readonly status: number; readonly data?: unknown };

/** An answer of the platform, for who makes an exception of it. */
export type PlatformErrorResponse = HttpAnswer & {
  readonly body: { readonly message?: unknown; readonly [field: string]: unknown };
};

/** The exceptions to throw for each HTTP status. The response is missing when it had no body. */
export type StatusMap = Readonly<
  Record<number, (response: PlatformErrorResponse | undefined) => Error>
>;

type HttpError = Error & { readonly isAxiosError: true; readonly response?: HttpAnswer };

const isHttpError = (error: unknown): error is HttpError =>
  isObject(error) && "isAxiosError" in error && error.isAxiosError === true;

export const parseHTTPErrorCode = (error: unknown): number | undefined => {
  const code = isErrorObject(error) && /code\s(\d{3})/.exec(error.message)?.[1];

  return code ? Number(code) : undefined;
};

export const toPlatformErrorResponse = (
  answer: HttpAnswer | undefined,
): PlatformErrorResponse | undefined =>
  answer?.data ? { ...answer, body: answer.data as PlatformErrorResponse["body"] } : undefined;

/** The platform's own explanation, if it gave one. */
export const getMessage = (response: PlatformErrorResponse | undefined): string | undefined =>
  isString(response?.body?.message) ? response.body.message : undefined;

const usualExceptions: Readonly<
  Record<number, new (message?: string, rawException?: unknown) => Error>
> = { 400: BadRequestException, 401: UnauthorizedException, 403: ForbiddenException };

const unexpected = "Unexpected exception [Ostrel Platform SDK]";

/** Turns the failure of a request into an exception that says what it means. */
export const throwExpected = async <Answer>(
  request: () => Promise<Answer>,
  exceptionsByStatus: StatusMap = {},
): Promise<Answer> => {
  try {
    return await request();
  } catch (error) {
    const answer = isHttpError(error) ? error.response : undefined;
    const status = isHttpError(error) ? (answer?.status ?? parseHTTPErrorCode(error)) : undefined;

    if (isHttpError(error) && !isNumber(status)) {
      throw new OstrelSDKException(undefined, unexpected, error);
    }

    const response = toPlatformErrorResponse(answer);
    const createException = exceptionsByStatus[status ?? 0];

    if (createException) {
      throw createException(response);
    }

    const UsualException = usualExceptions[status ?? 0];

    if (UsualException) {
      throw new UsualException(getMessage(response), error);
    }

    // Never the error itself: it knows the request, and with it the user's token.
    console.error(`${unexpected}: ${isErrorObject(error) ? error.message : error}`, answer?.status);

    throw new OstrelSDKException(answer?.status, unexpected, error);
  }
};
