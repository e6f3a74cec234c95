import { inject, Injectable } from '@angular/core';
import { nextTry } from '../device/network';
import { AppConfig } from '../editions/app-config';
import { isOn } from '../records/common';
import type { ServerConfig } from '../records/settings';
import { Api } from './api/api';
import { isRefusal } from './api/failure';
import { GlobalStore } from './global-store';
import { LanguagesProvider } from './languages';

/** What the community's administrators decide about the app, brought into the store at the start. */
@Injectable({ providedIn: 'root' })
export class CommunitySettings {
  private readonly api = inject(Api);
  private readonly languages = inject(LanguagesProvider);
  private readonly store = inject(GlobalStore);
  private loading: Promise<void> | undefined;

  /** Never fails: without an answer every option stays off. */
  load(): Promise<void> {
    return (this.loading ??= this.request());
  }

  private async request(): Promise<void> {
    try {
      this.take(await this.api.get<ServerConfig>(AppConfig.config, { headers: 'config' }));
    } catch (error) {
      // A member who starts without a connection gets them with the next try: some sign in with a phone number only.
      this.loading = undefined;
      console.warn("The community's settings did not come", error);
      if (!isRefusal(error)) void nextTry().then(() => this.load());
    }
  }

  private take(config: ServerConfig): void {
    this.store.name.set(config.company_name || AppConfig.appName);
    this.store.isMobileConfig.set(isOn(config.mobile_number_validation));
    this.store.android_url.set(config.android_url ?? '');
    this.store.ios_url.set(config.ios_url ?? '');
    this.store.shareMessage.set(config.share_message ?? '');
    this.store.show_extra_fields.set(isOn(config.show_extra_fields));
    this.store.multiple_memberships_enabled.set(isOn(config.multiple_memberships_enabled));
    this.store.welcome_note.set(isOn(config.welcome_note));
    this.languages.prepareNativeLanguages(config.languages);
  }
}
