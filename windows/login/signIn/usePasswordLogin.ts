import { reactive, ref, watch } from 'vue'
import { isWeb } from '@/app_shell/flags'
import { storage } from '@/app_shell/storage/pageStorage'
import { storageKeys } from '@/app_shell/storage/storageKeys'
import { rememberAccount, rememberedAccounts, rememberedPassword } from './rememberedAccounts'
import { signInByAddress } from './signIn'
import { useSignInForm, type SignInFormProps } from './useSignInForm'

/** Set by whoever signs out by hand. */
const SIGNED_OUT = 'btnLogout'

export interface PasswordLoginProps extends SignInFormProps {
  /** False until the user can see the window. */
  allowLogin: boolean
}

export function usePasswordLogin(props: PasswordLoginProps) {
  const { form, isComplete, submit } = useSignInForm(props)
  const user = reactive({ loginName: '', password: '' })
  const isRemember = ref(false)
  const isAutoLogin = ref(storage.get<boolean>(storageKeys.isAutologin) ?? false)

  /** A remembered name brings its password; any other one empties the field. */
  async function chooseAccount(loginName: string) {
    Object.assign(user, { loginName, password: '' })
    const password = await rememberedPassword(loginName)
    if (user.loginName !== loginName) return
    user.password ||= password
    setRemember(password !== '')
  }

  function setRemember(isOn: boolean) {
    isRemember.value = isOn
    isAutoLogin.value &&= isOn
  }

  function setAutoLogin(isOn: boolean) {
    isAutoLogin.value = isOn
    isRemember.value ||= isOn
  }

  async function login() {
    const { loginName, password } = user
    if (!props.allowLogin) return
    if (!isComplete(loginName ? '' : '请输入登录账号', password ? '' : '请输入登录密码')) return
    await submit({ loginName, password }, () => {
      void rememberAccount({ loginName, password: isRemember.value ? password : '' })
      storage.set(storageKeys.isAutologin, isAutoLogin.value)
    })
  }

  async function loginByAddress() {
    const { accepted } = await signInByAddress()
    if (accepted) await props.enter(accepted)
  }

  const hasSignedOut = storage.get<boolean>(SIGNED_OUT) ?? false
  storage.set(SIGNED_OUT, false)
  const filled = chooseAccount(rememberedAccounts()[0]?.loginName ?? '')
  if (isWeb && !hasSignedOut) void loginByAddress()
  watch(
    () => props.allowLogin,
    async () => {
      await filled
      if (isAutoLogin.value && !hasSignedOut) await login()
    },
    { once: true },
  )

  return { form, user, isRemember, isAutoLogin, chooseAccount, setRemember, setAutoLogin, login }
}
