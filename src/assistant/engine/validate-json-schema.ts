import { Ajv2020 } from "ajv/dist/2020.js";
import { validateJsonSchemaInjectionToken } from "#core/ai-engine/contracts.ts";
import { provide } from "#core/container/injectable.ts";
import { result } from "#core/utilities/results/result.ts";

export const validateJsonSchemaInjectable = provide(validateJsonSchemaInjectionToken, () => {
  // What the schema doesn't know of a keyword is for whoever reads it, such as a model.
  const validator = new Ajv2020({ allErrors: true, strict: false });

  return (value, schema) => {
    const validate = validator.compile(schema);

    return validate(value)
      ? result.ok(value)
      : result.error(
          (validate.errors ?? []).map(
            ({ instancePath, message = "is not valid" }) => [instancePath, message] as const,
          ),
        );
  };
});
