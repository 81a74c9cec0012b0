/*
 * Offers the given sexes in their order as a segmented control whose value the caller holds;
 * whatever isn't "f" is labelled as a boy.
 */
import { Segments } from "@/components/kit";
import { useT } from "@/platform/i18n";
import type { PetSex } from "@/server/api/records";

interface SexSwitchProps {
  sexes: readonly PetSex[];
  value: PetSex;
  onChange: (sex: PetSex) => void;
}

export function SexSwitch({ sexes, value, onChange }: SexSwitchProps) {
  const t = useT();
  const options = sexes.map((sex) => [sex, t(sex === "f" ? "Девочка" : "Мальчик")] as const);
  return <Segments label={t("Пол")} value={value} options={options} onValueChange={onChange} />;
}
