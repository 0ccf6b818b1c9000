export const NameField = ({ name, onChange }: { name: string; onChange: (name: string) => void }) => (
  <input
    className="lg-input"
    placeholder="Назва дропера"
    aria-label="Назва дропера"
    autoComplete="off"
    value={name}
    onChange={({ target }) => onChange(target.value)}
  />
)
