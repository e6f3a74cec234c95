import type { Flag, Language } from './common.ts';

/** What the running community decides about the app; readable before sign-in. */
export interface ServerConfig {
  /** When empty, the edition's own name is shown. */
  company_name?: string;
  android_url?: string;
  ios_url?: string;
  /** In the order in which they are offered. */
  languages?: Language[];
  /** Members may sign in with a phone number too. */
  mobile_number_validation?: Flag;
  /** New members choose a role before they fill in their membership card. */
  multiple_memberships_enabled?: Flag;
  show_extra_fields?: Flag;
  welcome_note?: Flag;
  /** Closes the texts of invitations. */
  share_message?: string;
}

/**
 * Where the server keeps them, a `Text` is either what members read or, as {"english": …, "hindi": …}, what each of them
 * reads in their language.
 */
export interface LabelsConfig<Text = string> {
  roles: MembershipRole<Text>[];
  /** By role value, in the order of the membership card. */
  fields: Record<string, MembershipField<Text>[]>;
}

export interface MembershipRole<Text = string> {
  value: string;
  label: Text;
  option?: string;
}

export interface MembershipField<Text = string> {
  /**
   * Two keys are crossed: `attribute_1` describes the member's `attribute_2` (the company)
   * and `attribute_2` the member's `attribute_1` (the year).
   */
  key:
    | 'name'
    | 'gender'
    | 'age'
    | 'location'
    | 'designation'
    | 'mobile'
    | 'attribute_1'
    | 'attribute_2'
    | 'attribute_3'
    | 'attribute_4'
    | 'attribute_5'
    | 'attribute_6'
    | 'attribute_7';
  label: Text;
  input_type: 'input' | 'ion-select' | 'datetime' | 'popup' | 'phone' | 'year';
  mandatory: Flag;
  /** Other members see this field. */
  visible: Flag;
  /** The hint that greets the member at a field that others see. */
  mandatory_message?: Text;
  /** The same for a field that stays private. */
  optional_message?: Text;
}
