/*
 * Puts together the profile page from the navigation, a header with the edit button and one
 * scrolling column of cards. The record is read once here and handed down, so the cards that need
 * it show the same state. It may be null at first: most cards cope with that, while the vibometer
 * and the pet wait for an id. The cards below them appear only when useWholePage allows it, and
 * the one for administrators also needs is_admin.
 */
import { Pencil } from "lucide-react";
import { useNavigate } from "react-router";
import { Vibometer } from "@/components/community/vibe";
import { HeaderIconButton, PageHeader, restAtFirst } from "@/components/kit";
import { PetCard } from "@/components/pets/card";
import { AppNav } from "@/components/shell/nav";
import { useT } from "@/platform/i18n";
import { useNarrowScreen } from "@/platform/viewport";
import { useOwnProfile } from "@/stores/profile";
import { useFreshRecord } from "../fresh-record";
import { useWholePage } from "../whole-page";
import { AboutCard } from "./AboutCard";
import { AccountCard } from "./AccountCard";
import { AdminCard, IdeasCard } from "./CommunityCards";
import { Footer } from "./Footer";
import { MaintenanceCard } from "./MaintenanceCard";
import { Portrait } from "./Portrait";
import { SettingsList } from "./SettingsList";
import { ShareButton } from "./ShareButton";

/** What the user is to others, and the way to every setting. */
export default function Profile() {
  const t = useT();
  const navigate = useNavigate();
  const profile = useOwnProfile();
  // Decides only the title: "Профиль" on a narrow screen, "Настройки" on a wide one.
  const isNarrow = useNarrowScreen();
  // While this is false only the portrait, the share button, the vibometer and the pet are
  // rendered; the settings and everything under them are left out.
  const isWhole = useWholePage();
  // The language may follow the loaded record here, unlike on the edit page, where mounting the
  // fields anew would disturb the writer.
  useFreshRecord({ withLanguage: true });
  return (
    <div className="relative flex h-full">
      <AppNav />
      <div className="text-first relative flex min-w-0 flex-1 flex-col bg-background">
        <PageHeader
          title={t(isNarrow ? "Профиль" : "Настройки")}
          left={<span className="w-[37px]" />}
          right={
            <HeaderIconButton
              // stands where "Сохранить" and "Готово" were, which lead back here
              ref={restAtFirst}
              label={t("Редактировать профиль")}
              onClick={() => navigate("/profile/edit")}
            >
              <Pencil size={16} />
            </HeaderIconButton>
          }
        />
        <main
          data-scroll
          // a row that Tab leads to isn't hidden by the floating bar
          className="under-header min-h-0 flex-1 scroll-pb-(--mint-nav-space) overflow-y-auto"
        >
          <div className="mx-auto flex max-w-[40rem] flex-col gap-4 px-4 pt-3 pb-[max(var(--sab)+24px,var(--mint-nav-space,0px)+12px)]">
            <Portrait profile={profile} />
            <ShareButton username={profile?.username} />
            {profile?.id && <Vibometer own profileId={profile.id} initial={profile.vibe} />}
            {profile?.id && <PetCard profileId={profile.id} own />}
            {isWhole && (
              <>
                <AboutCard profile={profile} />
                <SettingsList profile={profile} />
                <MaintenanceCard />
                <IdeasCard />
                {profile?.is_admin && <AdminCard />}
                <AccountCard />
                <Footer />
              </>
            )}
          </div>
        </main>
      </div>
    </div>
  );
}
